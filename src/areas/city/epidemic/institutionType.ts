/** Whether an institution offers tests or vaccinations. */
export const InstitutionType = { testing: 1, vaccination: 2 } as const
