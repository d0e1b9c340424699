/** Behind a picture's address: the image host sends it compressed. */
export const lighter = '?x-oddddss-process=image/quality,q_80'
