/** Large and seldom needed: imported at the head of a file, it would come before the login. */
export const loadPdf = async () => (await import('@cantoo/pdf-lib')).PDFDocument;
