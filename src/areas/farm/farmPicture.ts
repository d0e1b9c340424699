/** Stands for a farm that has no picture of its own. */
export const farmPicture = '/fcea9557187119f03b1e3451ae97ba8d.jpg'
