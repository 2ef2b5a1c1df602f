import { resizeImage } from './images';

export type CompressedPhoto = { uri: string; base64: string; width: number; height: number };

export type PhotoSize = {
  maxDimension?: number;
  quality?: number;
  /** A PNG stays one: what is see-through, as round a logo, would be black in a JPEG. */
  png?: boolean;
};

/** A picked photo, small enough to upload. Never fails: the picked photo itself stands in. */
export async function compressImage(
  uri: string,
  fallbackBase64?: string | null,
  { maxDimension = 1600, quality = 0.7, png = false }: PhotoSize = {},
): Promise<CompressedPhoto> {
  try {
    const photo = await resizeImage(uri, maxDimension, quality, png);
    return {
      uri: photo.uri,
      base64: photo.base64 || fallbackBase64 || '',
      width: photo.width,
      height: photo.height,
    };
  } catch {
    return { uri, base64: fallbackBase64 || '', width: 0, height: 0 };
  }
}
