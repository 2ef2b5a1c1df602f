import { File, type FileHandle, FileMode } from 'expo-file-system';

const HEAD = 8;

/** A video file is a row of boxes, each with its length, its kind and a content, often boxes again. */
function findBox(file: FileHandle, kind: string, from: number, to: number) {
  for (let [start, end] = [from, to]; start + HEAD <= to; start = end) {
    file.offset = start;
    const head = file.readBytesSync(HEAD);
    end = start + new DataView(head.buffer, head.byteOffset).getUint32(0);
    if (end < start + HEAD) return null;
    if (String.fromCharCode(...head.subarray(4)) === kind) return { start, end };
  }
  return null;
}

/** Takes out where a video was filmed: cameras note it, and the compressor copies it. */
export function forgetPlace(uri: string) {
  const file = new File(uri).open(FileMode.ReadWrite);
  try {
    const film = findBox(file, 'moov', 0, file.size!);
    const notes = film && findBox(file, 'udta', film.start + HEAD, film.end);
    const place = notes && findBox(file, '\u00a9xyz', notes.start + HEAD, notes.end);
    if (!place) return;
    const unused = new Uint8Array(place.end - place.start - 4);
    unused.set([...'free'].map((letter) => letter.charCodeAt(0)));
    file.offset = place.start + 4;
    file.writeBytesSync(unused);
  } finally {
    file.close();
  }
}
