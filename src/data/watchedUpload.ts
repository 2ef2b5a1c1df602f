/**
 * Sends a file. It is given up when nothing has moved for `standstill` milliseconds, however long the
 * whole takes: `fetch` tells nothing of the way.
 */
export const watchedUpload = (
  address: string,
  { method = 'POST', headers, body }: RequestInit,
  standstill: number,
) =>
  new Promise<Response>((resolve, reject) => {
    const request = new XMLHttpRequest();
    let timer: ReturnType<typeof setTimeout>;
    const moved = () => {
      clearTimeout(timer);
      timer = setTimeout(() => request.abort(), standstill);
    };
    request.open(method, address);
    new Headers(headers).forEach((value, name) => request.setRequestHeader(name, value));
    request.upload.onprogress = moved;
    request.onload = () => resolve(new Response(request.responseText, { status: request.status }));
    request.onerror = () => reject(new TypeError('Network request failed'));
    request.onabort = () => reject(new Error('NO_ANSWER'));
    request.onloadend = () => clearTimeout(timer);
    moved();
    request.send(body as XMLHttpRequestBodyInit);
  });
