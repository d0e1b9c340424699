/** An ad or a menu entry that the operator has published. */
export interface AdRecord {
  id?: number
  image?: string
  /** A second image, shown at the bottom of the page. */
  thumb?: string
  /** Link to the page, website or mini program that a tap opens, in a format that `$navTo` accepts. */
  url?: string
  title?: string
  /** Label of a menu entry or filter chip. */
  name?: string
  description?: string
  /** Filter chips only: the coupon category that the chip selects, despite the field's name. */
  ico?: string | number
  status?: number
}

/** An article, such as news, help or terms and conditions. */
export interface NewsArticle {
  id?: number
  title?: string
  create_time?: string
  /** Cover image. */
  title_img?: string
  /** Path of the app page that shows the article. Empty for the general article page. */
  url?: string
  /** Article body as HTML. */
  details?: string
  num?: number
}
