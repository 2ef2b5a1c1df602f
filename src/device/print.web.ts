import { writeBase64 } from './fileTransfer';
import { loadPdf } from './pdf';

/** A4 in the browser's pixels and in points. */
const WIDTH = 794;
const HEIGHT = 1123;
const SHEET: [number, number] = [595.28, 841.89];
const SHARPNESS = 2;
/** Higher than any line of text, so that only lines keep a sheet from ending. */
const LINE = 80;

async function draw(html: string): Promise<HTMLIFrameElement> {
  const frame = document.createElement('iframe');
  frame.style.cssText = `position: fixed; left: -9999px; width: ${WIDTH}px; height: ${HEIGHT}px; border: 0`;
  const loaded = new Promise((resolve) => (frame.onload = resolve));
  frame.srcdoc = html;
  document.body.append(frame);
  await loaded;
  return frame;
}

/** A picture of a page shows only the pictures that it holds itself. */
async function embed(image: HTMLImageElement) {
  const reader = new FileReader();
  const read = new Promise((resolve) => (reader.onload = resolve));
  reader.readAsDataURL(await (await fetch(image.src)).blob());
  await read;
  image.src = String(reader.result);
}

/** A browser prints to no file: the page is drawn and its picture cut into sheets, between lines. */
export async function printToPdf(html: string): Promise<string> {
  const PDFDocument = await loadPdf();
  const frame = await draw(html);
  try {
    const page = frame.contentDocument!;
    const text = page.createRange();
    text.selectNodeContents(page.body);
    const lines = [...text.getClientRects()].filter(({ height }) => height < LINE);
    // Each sheet gets the margins of the page.
    const margin = parseFloat(getComputedStyle(page.body).marginTop);
    const height = page.documentElement.scrollHeight;
    const end = height - margin;
    await Promise.all([...page.images].map((image) => embed(image).catch(() => image.remove())));

    const picture = new Image();
    const markup = new XMLSerializer().serializeToString(page.documentElement);
    picture.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${height}"><foreignObject width="100%" height="100%">${markup}</foreignObject></svg>`,
    )}`;
    await picture.decode();

    const pdf = await PDFDocument.create();
    for (let top = margin, bottom; top < end; top = bottom) {
      const limit = top + HEIGHT - 2 * margin;
      const cut = lines.filter((line) => line.top > top && line.top < limit && line.bottom > limit);
      bottom = Math.min(limit, ...cut.map((line) => line.top));
      const canvas = document.createElement('canvas');
      canvas.width = WIDTH * SHARPNESS;
      canvas.height = HEIGHT * SHARPNESS;
      const pen = canvas.getContext('2d')!;
      pen.scale(SHARPNESS, SHARPNESS);
      pen.fillStyle = 'white';
      pen.fillRect(0, 0, WIDTH, HEIGHT);
      pen.rect(0, margin, WIDTH, bottom - top);
      pen.clip();
      pen.drawImage(picture, 0, margin - top);
      const sheet = await pdf.embedJpg(canvas.toDataURL('image/jpeg', 0.9));
      pdf.addPage(SHEET).drawImage(sheet, { width: SHEET[0], height: SHEET[1] });
    }
    return await writeBase64(await pdf.saveAsBase64(), 'document.pdf');
  } finally {
    frame.remove();
  }
}

/** A browser shows a PDF in a page of its own, from which it is kept or printed. */
export async function sharePdfFile(uri: string): Promise<void> {
  const file = await (await fetch(uri)).arrayBuffer();
  window.open(URL.createObjectURL(new Blob([file], { type: 'application/pdf' })));
}

/** A browser prints the page itself, and its print dialog saves it as a PDF. */
export async function sharePdf(html: string): Promise<void> {
  const frame = await draw(html);
  const page = frame.contentWindow!;
  page.onafterprint = () => frame.remove();
  page.focus();
  page.print();
}
