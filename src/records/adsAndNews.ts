/** An ad or a menu entry that the operator has published. */
export interface AdRecord {
  id?: number
  image?: string
  /** A second image, shown at the bottom of the page. */
  thumb?: string
  /** The page, website or mini program that a tap opens: any target that `$navTo` accepts. */
  url?: string
  title?: string
  /** Label of a menu entry or filter chip. */
  name?: string
  description?: string
  /** Filter chips only: the coupon category that the chip selects. */
  ico?: string | number
  status?: number
}

/** A news article, a help article or a page of rules. */
export interface NewsArticle {
  id?: number
  title?: string
  create_time?: string
  /** Cover image. */
  title_img?: string
  /** App page that shows the article. If empty, the general article page shows it. */
  url?: string
  /** Article body as HTML. */
  details?: string
  num?: number
}
