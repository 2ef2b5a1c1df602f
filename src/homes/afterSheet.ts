/** What a sheet leads to opens once the sheet has slid away. */
export const afterSheet = (act: () => void) => setTimeout(act, 350);
