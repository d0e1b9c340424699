// The city forum and the village forum use the same two codes with opposite meanings.
export const CityPostType = { userPost: 1, news: 2 } as const
export const VillagePostType = { news: 1, userPost: 2 } as const
