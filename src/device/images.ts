import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

/** Scales to exactly that width. Read smaller from the start: 50 megapixels would take 200 MB. */
export async function resizeImage(uri: string, width: number, quality: number, png: boolean) {
  const editing = ImageManipulator.manipulate(uri, { maxWidth: width });
  try {
    const picture = await editing.resize({ width }).renderAsync();
    const format = png ? SaveFormat.PNG : SaveFormat.JPEG;
    return await picture
      .saveAsync({ compress: quality, format, base64: true })
      .finally(() => picture.release());
  } finally {
    editing.release();
  }
}
