/** Type of an institution: test site or vaccination site. */
export const InstitutionType = { testing: 1, vaccination: 2 } as const
