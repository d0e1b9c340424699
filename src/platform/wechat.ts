export async function openMiniProgram(account: string, path: string) {
  console.info(account, path)
}
