import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { BottomSheet } from './BottomSheet';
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
  /** Stands below the button. */
  footer?: ReactNode;
};

/** A form in a sheet. What is typed lives in the component that draws it. */
export const FormSheet = ({
  visible,
  title,
  onClose,
  running,
  problem,
  action,
  children,
  footer,
}: Props) => (
  <BottomSheet
    visible={visible}
    title={title}
    onClose={() => !running && onClose()}
    footer={
      <>
        <Problem text={problem} />
        <Button {...action} loading={running && !action.disabled} style={styles.action} />
        {footer}
      </>
    }
  >
    <View pointerEvents={running ? 'none' : 'auto'}>{children}</View>
  </BottomSheet>
);

const styles = StyleSheet.create({ action: { marginTop: 12 } });
