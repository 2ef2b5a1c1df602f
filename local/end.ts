/** Ends the process at a signal, once: a terminal's Ctrl+C reaches it directly and by every parent. */
export function endWith(close: () => Promise<void>) {
  let ending = false;
  const end = () => {
    if (ending) return;
    ending = true;
    close()
      .catch((error: Error) => console.error(error.message))
      .finally(() => process.exit());
  };
  process.on('SIGINT', end).on('SIGTERM', end);
}
