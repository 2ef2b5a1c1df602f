import { useEffect, useState } from 'react';

const PAUSE_MS = 300;

/** What a person types, once the fingers pause: for a search that asks the backend. */
export function useSettled(text: string) {
  const [settled, setSettled] = useState(text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [text]);
  return settled;
}
