import { useEffect, useRef, useState } from 'react';

// So that a tap on a proposal, which takes the focus from the field, still lands.
const LINGER_MS = 150;

/** Whether the list under a field may show: from its focus until a moment after. */
export function useProposalList() {
  const [open, setOpen] = useState(false);
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(closing.current), []);
  return {
    open,
    close: () => setOpen(false),
    focusEvents: {
      onFocus: () => {
        clearTimeout(closing.current);
        setOpen(true);
      },
      onBlur: () => {
        clearTimeout(closing.current);
        closing.current = setTimeout(() => setOpen(false), LINGER_MS);
      },
    },
  };
}
