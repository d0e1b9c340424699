/**
 * What of a form differs from the record that it was filled from, where only that is to be sent:
 *
 *     api.merchant.Apply({ ...always, ...changes({ merchant_name, door_first_img }, record) })
 */
export const getChangedFields = <Form extends object>(
  form: Form,
  record: { [Name in keyof Form]?: unknown } | null | undefined,
) =>
  Object.fromEntries(
    Object.entries(form).filter(([name, value]) => {
      const before = record?.[name as keyof Form]
      return String(value ?? '') !== String(before ?? '')
    }),
  ) as Partial<Form>
