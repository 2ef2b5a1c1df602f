import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

/** Scales to exactly that width and saves as JPEG. */
export async function resizeToJpeg(uri: string, width: number, quality: number) {
  const picture = await ImageManipulator.manipulate(uri).resize({ width }).renderAsync();
  return picture.saveAsync({ compress: quality, format: SaveFormat.JPEG, base64: true });
}
