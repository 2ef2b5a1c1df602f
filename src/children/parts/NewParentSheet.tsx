/*
 * A form sheet for the names, phones and email of new parents, which opens their account through
 * openNewFamily. Each edit goes through change, which also clears the shown problem. A press on
 * the action gives the attempt an id, sends it with the form, and on success empties the form and
 * hands the credentials to the caller. The button stays disabled until isReachable accepts the
 * form.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { newId } from '@/device/newId';
import { ink, T } from '@/theme/tokens';
import { FormSheet, InputField, useOneAction } from '@/ui';

import {
  type Credentials,
  isReachable,
  isSameFamily,
  NEW_PARENTS,
  type NewParents,
  openNewFamily,
} from '../openAccount';

import { EmailField } from './EmailField';

type Props = {
  visible: boolean;
  onClose: () => void;
  reload: () => Promise<void>;
  onOpened: (credentials: Credentials, parents: NewParents) => void;
};

/** Gives parents an account before any of their children is enrolled. */
export function NewParentSheet({ visible, onClose, reload, onOpened }: Props) {
  const { t } = useTranslation();
  // What is typed waits for the next opening.
  const [form, setForm] = useState(NEW_PARENTS);
  // Shown in the sheet. It is set by the running action through tell and cleared by the next edit,
  // as it spoke of the earlier input.
  const [problem, setProblem] = useState<string | null>(null);
  const change = (part: Partial<NewParents>) => {
    setForm({ ...form, ...part });
    setProblem(null);
  };
  const { running, run } = useOneAction({ reload, reloadAlways: true, tell: setProblem });
  // The id of the last attempt that did not succeed, with the form it was sent for. It is a ref
  // because nothing on screen depends on it.
  const tried = useRef<{ id: string; form: NewParents } | null>(null);

  const open = () => {
    // Pressing again after a failure reuses the id as long as isSameFamily finds the form
    // unchanged in what it compares, so both attempts carry one id. Once it finds a difference, a
    // new id is made. A new id on every press would make a repeated attempt look like another
    // family.
    if (!tried.current || !isSameFamily(tried.current.form, form)) {
      tried.current = { id: newId(), form };
    }
    const { id } = tried.current;
    run('open', () => openNewFamily(id, form), {
      done: (credentials) => {
        // The id is used up: kept, it would be sent again if the same parents were typed once
        // more. Emptying the form does not touch the form passed to onOpened below, since this
        // closure still holds the values that were sent.
        tried.current = null;
        setForm(NEW_PARENTS);
        onOpened(credentials, form);
      },
    });
  };

  const words = { autoCapitalize: 'words', icon: 'person' } as const;
  const phone = { keyboardType: 'phone-pad', icon: 'call', iconColor: T.green } as const;
  return (
    <FormSheet
      visible={visible}
      title={t('parents.addParent')}
      onClose={onClose}
      running={running !== null}
      problem={problem}
      action={{
        icon: 'person-add',
        label: t('parents.createAccount'),
        disabled: !isReachable(form),
        onPress: open,
      }}
    >
      <Text style={styles.intro}>{t('parents.addParentDesc')}</Text>
      <View style={styles.fields}>
        <InputField
          {...words}
          label={t('home.nomPere')}
          placeholder={t('placeholder.nomPere')}
          value={form.father_name}
          onChange={(father_name) => change({ father_name })}
        />
        <InputField
          {...words}
          iconColor={T.pink}
          label={t('home.nomMere')}
          placeholder={t('placeholder.nomMere')}
          value={form.mother_name}
          onChange={(mother_name) => change({ mother_name })}
        />
        <InputField
          {...phone}
          label={t('home.telephonePere')}
          placeholder={t('placeholder.telephone')}
          value={form.phone_primary}
          onChange={(phone_primary) => change({ phone_primary })}
        />
        <InputField
          {...phone}
          label={t('home.telephoneMere')}
          placeholder={t('placeholder.telephone')}
          value={form.phone_secondary}
          onChange={(phone_secondary) => change({ phone_secondary })}
        />
        <Text style={styles.hint}>{t('home.telephoneAuMoinsUn')}</Text>
        <EmailField
          label={`${t('profil.email')} *`}
          value={form.email}
          onChange={(email) => change({ email })}
        />
      </View>
    </FormSheet>
  );
}

const styles = StyleSheet.create({
  intro: { marginBottom: 16, fontSize: 15, lineHeight: 21, color: T.secondary },
  fields: { gap: 14 },
  hint: { marginTop: -8, fontSize: 13, color: ink(T.placeholder) },
});
