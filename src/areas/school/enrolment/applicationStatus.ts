/** Review status of a parent's application for a school. */
export const SchoolApplicationStatus = { underReview: 0, refused: 1, approved: 2 } as const
