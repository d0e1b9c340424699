/** Values of `state` in a job posting. The company can stop recruiting at any time. */
export const JobPostingState = { recruiting: 1, stopped: 2 } as const

/** Values of `status` in a job posting. */
export const JobPostingStatus = { open: 1, closed: 2 } as const

/** Reply code of `chargeCompany` if the user hasn't submitted a company profile yet. */
export const missingCompanyProfileCode = 2

/** Reply code of `releasePosition` if the company has to pay before the job posting is published. */
export const paymentRequiredCode = 3
