/** Behind a picture's address: the image host sends it compressed. */
export const imageCompressionQuery = '?x-oddddss-process=image/quality,q_80'
