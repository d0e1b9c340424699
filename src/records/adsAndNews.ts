/** An entry of an ad slot or of a menu; `url` is any target of `$navTo`. */
export interface AdRecord {
  id?: number
  image?: string
  /** A second picture, for the foot of a page. */
  thumb?: string
  url?: string
  title?: string
  /** Of menus and chips. */
  name?: string
  description?: string
  /** What a chip stands for. */
  ico?: string | number
  status?: number
}

/** An article: news, rules, help. */
export interface NewsArticle {
  id?: number
  title?: string
  create_time?: string
  title_img?: string
  /** A page of the app that shows the article. */
  url?: string
  /** HTML. */
  details?: string
  num?: number
}
