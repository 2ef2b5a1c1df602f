import { useLayoutEffect, useState } from 'react';
import { Modal, type ModalProps } from 'react-native';

import { Place, useDepth, useLayersShown } from './front';
import { Toasts } from './Toast';

/** A native layer over the whole screen. What the app reports is told in the one in front. */
export function Layer({ visible = false, children, ...modal }: ModalProps) {
  const depth = useDepth() + 1;
  const [mine] = useState(() => ({ depth }));
  useLayoutEffect(() => {
    if (!visible) return;
    useLayersShown.setState(({ layers }) => ({ layers: [...layers, mine] }));
    return () =>
      useLayersShown.setState(({ layers }) => ({ layers: layers.filter((one) => one !== mine) }));
  }, [mine, visible]);
  return (
    <Modal statusBarTranslucent navigationBarTranslucent {...modal} visible={visible}>
      <Place value={mine}>
        {children}
        <Toasts />
      </Place>
    </Modal>
  );
}
