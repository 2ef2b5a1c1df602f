import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { BottomSheet, useKeyboardHeight } from './BottomSheet';
import { Button } from './Button';
import type { IconName } from './Icon';
import { Problem } from './Problem';

type Props = {
  visible: boolean;
  title?: string;
  onClose: () => void;
  /** It is being saved: the sheet stays open, to tell a failure, and takes no press. */
  running: boolean;
  problem: string | null;
  action: {
    label: string;
    icon?: IconName;
    color?: string;
    disabled?: boolean;
    onPress: () => void;
  };
  children: ReactNode;
  /** Stands below the button; at the end of the form while somebody types, when each field needs the room. */
  footer?: ReactNode;
};

/** A form in a sheet. What is typed lives in the component that draws it. */
export function FormSheet({
  visible,
  title,
  onClose,
  running,
  problem,
  action,
  children,
  footer,
}: Props) {
  const typing = useKeyboardHeight() > 0;
  return (
    <BottomSheet
      visible={visible}
      title={title}
      onClose={() => !running && onClose()}
      footer={
        <>
          <Problem text={problem} />
          <Button {...action} loading={running && !action.disabled} style={styles.action} />
          {!typing && footer}
        </>
      }
    >
      <View pointerEvents={running ? 'none' : 'auto'}>{children}</View>
      {typing && footer}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ action: { marginTop: 12 } });
