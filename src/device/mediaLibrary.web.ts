/** A browser downloads without asking. */
export const mayAddToGallery = async () => true;

export async function addToGallery(uri: string): Promise<void> {
  const reply = await fetch(uri);
  // `fetch` resolves on a 404 too, whose error page would otherwise be saved.
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(await reply.blob());
  // "/a/photo.jpg?w=2" is saved as "photo.jpg".
  link.download = uri.split('?')[0]!.split('/').at(-1)!;
  link.click();
  URL.revokeObjectURL(link.href);
}
