import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

/** Scales to exactly that width. */
export async function resizeImage(uri: string, width: number, quality: number, png: boolean) {
  const picture = await ImageManipulator.manipulate(uri).resize({ width }).renderAsync();
  const format = png ? SaveFormat.PNG : SaveFormat.JPEG;
  return picture.saveAsync({ compress: quality, format, base64: true });
}
