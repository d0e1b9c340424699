import locked from '@/assets/empty/locked.svg'
import messages from '@/assets/empty/messages.svg'
import orders from '@/assets/empty/orders.svg'
import papers from '@/assets/empty/papers.svg'
import people from '@/assets/empty/people.svg'
import places from '@/assets/empty/places.svg?no-inline'
import search from '@/assets/empty/search.svg'

/** Pictures for empty pages and lists, by topic. Lists of products use `orders`. */
export const emptyPictures = { orders, messages, people, places, papers, search, locked }
export type EmptyPicture = keyof typeof emptyPictures
