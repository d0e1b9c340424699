type FieldValues<Form> = Partial<Record<keyof Form, unknown>>

/**
 * Returns the form fields whose values differ from the original record. Use this for requests that may only contain
 * changed fields:
 *
 *     api.merchant.Apply({ id, ...getChangedFields({ merchant_name, door_first_img }, record) })
 */
export function getChangedFields<Form extends object>(form: Form, record: FieldValues<Form> | null | undefined) {
  const changedEntries = Object.entries(form).filter(([name, value]) => {
    const originalValue = record?.[name as keyof Form]
    return String(value ?? '') !== String(originalValue ?? '')
  })
  return Object.fromEntries(changedEntries) as Partial<Form>
}
