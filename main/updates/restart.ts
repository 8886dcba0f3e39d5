/** Resolves when the application may end and start again as its new version. */
export async function mayRestart(): Promise<void> {}
