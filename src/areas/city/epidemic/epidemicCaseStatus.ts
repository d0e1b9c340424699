/** Status of a person whose temperature was too high at a checkpoint. */
export const EpidemicCaseStatus = {
  /** The community staff still have to measure the temperature a second time. */
  unchecked: 1,
  /** The second measurement was normal. */
  normalTemperature: 2,
  /** The second measurement was too high as well, so the person should go to a hospital. */
  highTemperature: 3,
  treatedInHospital: 4,
  /** The person hasn't gone to a hospital. */
  notTreated: 5,
} as const
