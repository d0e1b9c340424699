/** Path of the picture for farms that haven't uploaded one. */
export const defaultFarmPicture = '/fcea9557187119f03b1e3451ae97ba8d.jpg'
