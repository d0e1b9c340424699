/** Append this query to an image URL to get a compressed version from the image host. */
export const imageCompressionQuery = '?x-oddddss-process=image/quality,q_80'
