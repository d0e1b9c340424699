/** Picture for farms that haven't uploaded their own. */
export const defaultFarmPicture = '/fcea9557187119f03b1e3451ae97ba8d.jpg'
