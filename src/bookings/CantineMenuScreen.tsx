/*
 * Shows one week's canteen menu, as a table or as a photo, and lets it be edited, copied to the
 * next week, published or withdrawn. The chosen Monday drives the loading; what is typed lies as a
 * layer over the stored rows until it is saved or dropped. Plain actions go through one runner,
 * confirmed ones through a second that reports into the open question. Both are set to reload, so
 * the screen shows what is stored rather than what was sent.
 */
import { format, parseISO } from 'date-fns';
import { type ComponentProps, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { deleteMenuImage, fetchWaitingMeals, publishMenuWeek } from '@/data/canteen';
import { localDay } from '@/data/day';
import { type Answered, ok } from '@/data/result';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AboveKeyboard,
  Button,
  ConfirmSheet,
  EmptyState,
  FormFooter,
  Icon,
  IconButton,
  LoadScroll,
  type PhotoSource,
  pickPhoto,
  ScreenHeader,
  showToast,
  SkeletonSec,
  useLoad,
  useOneAction,
  useOpen,
  useShownDay,
} from '@/ui';

import { mealRequests } from './mealRequests';
import { type Dishes, dishesOf, fetchWeekMenu, isBlank, type WeekMenu } from './menu';
import { MealRequests } from './parts/MealRequests';
import { MenuGrid } from './parts/MenuGrid';
import { MenuPhoto } from './parts/MenuPhoto';
import { WeekBar } from './parts/WeekBar';
import { copyWeek, saveWeek } from './saveWeek';
import { storeMenuPhoto } from './storeMenuPhoto';
import { dayAfter, getWeekDates, getWeekNumber, mondayOf } from './week';

type Shown = { menu: WeekMenu; meals: Answered<typeof fetchWaitingMeals> };

/** The direction plans the week's meals, and answers the families that asked for some. */
export function CantineMenuScreen() {
  const { t } = useTranslation();
  const open = useOpen();
  /** What is typed over the stored menu, by day; null while the week is only shown. */
  const [typed, setTyped] = useState<Partial<Dishes>[] | null>(null);
  // One value for all the questions, so two sheets cannot be open at once.
  const [asking, setAsking] = useState<'publish' | 'hide' | 'copy' | null>(null);
  /** The week that was to be copied: by the answer another one can be in sight. */
  const [copied, setCopied] = useState({ start: new Date(), days: [] as Dishes[] });
  const { shown: monday, show, follow } = useShownDay(mondayOf);
  // Held back while something is typed or asked. Typed dishes are kept by the day's position and
  // not by its date, so a change of week would lay them over another week's menu.
  if (!typed && !asking) follow();
  // parseISO reads a bare date as local midnight; new Date would take it as UTC, which can fall on
  // the day before.
  const { start, end, dates } = getWeekDates(0, parseISO(monday));
  const friday = localDay(end);
  // The waiting meals do not depend on the week, but they load together with the menu and so come
  // anew with it.
  const load = useLoad<Shown>(
    () => ({
      menu: fetchWeekMenu(getSchoolId(), monday),
      meals: fetchWaitingMeals(getSchoolId()),
    }),
    [monday],
  );
  const reloading = { reload: load.reload, reloadAlways: true };
  const { running, run, unanswered } = useOneAction(reloading);
  const [problem, setProblem] = useState<string | null>(null);
  // A runner of its own, so that a failure is told in the sheet that asked and its progress shows
  // on that sheet.
  const asked = useOneAction({ ...reloading, tell: setProblem });
  // Opening or closing a question clears the last failure, or the next sheet would begin with it.
  const ask = (about: typeof asking) => {
    setProblem(null);
    setAsking(about);
  };
  const question = {
    // A sheet cannot be closed while its action is running.
    onClose: () => asked.running === null && ask(null),
    loading: asked.running !== null,
    problem,
  };

  const menu = load.data?.menu;
  // While loading, and for a photo, there are no rows, so the values below need no case of their
  // own.
  const rows = menu?.mode === 'tableau' ? menu.rows : [];
  // One published row is enough for the week to count as published.
  const published = rows.some((row) => row.is_published);
  const stored = dates.map((date) => dishesOf(rows, date));
  // Typed dishes win one by one: a new main_course replaces the stored one, and the day's other
  // dishes stay.
  const days = stored.map((dishes, index) => ({ ...dishes, ...typed?.[index] }));
  // Comparing as JSON works because both sides start from the same objects, and the spread keeps
  // the order of existing keys. Typing a dish back to its stored text turns Save off again, unless
  // unanswered is set: then Save stays possible even where a reload has made both sides equal.
  const changed = (typed !== null && unanswered) || JSON.stringify(days) !== JSON.stringify(stored);

  // What is typed is dropped first, since it belongs to the week being left. From 2027-01-04, a
  // step of 1 leads to 2027-01-11.
  const move = (weeks: 1 | -1) => {
    setTyped(null);
    show(dayAfter(monday, 7 * weeks));
  };
  // The first change turns the empty array into one entry for each date; later ones alter the
  // entry of their day. Working from the current state keeps two changes made before the next
  // render.
  const type = (day: number, dishes: Partial<Dishes>) =>
    setTyped((now) => dates.map((_, index) => ({ ...now?.[index], ...(index === day && dishes) })));
  // Sends what was typed, not the merged days, so untouched dishes are not written back. Each
  // change builds a new array; if the current one is no longer the one sent, editing stays open.
  async function save() {
    let stored = false;
    await run('save', async () => saveWeek(getSchoolId(), dates, typed ?? []), {
      success: t('cantine.menuSauvegarde'),
      done: () => (stored = true),
    });
    // What was typed meanwhile stays.
    if (stored) setTyped((now) => (now === typed ? null : now));
  }
  // The first try goes without over and may come back as not copied; then the question opens, and
  // its confirmation calls this again with over set. The week is passed in rather than read from
  // the screen, so both tries copy the same dishes into the week after week.start.
  const copy = (week: typeof copied, over: boolean) =>
    (over ? asked.run : run)(
      'copy',
      async () => copyWeek(getSchoolId(), getWeekDates(1, week.start).dates, week.days, over),
      {
        done(isCopied) {
          setCopied(week);
          ask(isCopied ? null : 'copy');
          if (isCopied) showToast(t('cantine.menuCopie'));
        },
      },
    );
  // As it was asked, whatever is stored by now: else a second press after a lost answer would undo the first.
  const hiding = asking === 'hide';
  // The sheet closes in done. After a failure it stays open, and another press sends the same
  // value again.
  const publish = () =>
    asked.run('publish', async () => publishMenuWeek(getSchoolId(), monday, friday, !hiding), {
      success: t(hiding ? 'cantine.menuDepublie' : 'cantine.menuPublie'),
      done: () => ask(null),
    });

  // Null in image mode too when no photo is stored, which shows the empty state.
  const photo = menu?.mode === 'image' ? menu.path : null;
  // The source doubles as the action's name, so the spinner appears on the button that was
  // pressed.
  const replacePhoto = (source: PhotoSource) =>
    run(
      source,
      async () => {
        // A failed pick is returned as the action's own failure. Picking nothing gives ok(null),
        // which ends without a message.
        const picked = await pickPhoto(source);
        if (picked.error !== null) return picked;
        return picked.data ? storeMenuPhoto(picked.data.base64, monday, photo) : ok(null);
      },
      { done: (stored) => stored && showToast(t('cantine.menuSauvegarde')) },
    );
  const removePhoto = () =>
    run('remove', async () => deleteMenuImage(getSchoolId(), monday), {
      success: t('cantine.menuImageSupprime'),
    });

  // The key on LoadScroll mounts it afresh for each week, so nothing it holds passes from one week
  // to another. An empty typed array is truthy: setTyped([]) alone opens editing, while null
  // closes it. The footer waits for the menu, since its buttons depend on the mode.
  return (
    <AboveKeyboard>
      <ScreenHeader
        title={t('cantine.menuTitle')}
        right={
          <IconButton
            icon="settings-outline"
            label={t('home.parametresCreche')}
            onPress={() => open('/(screens)/parametres-cantine')}
          />
        }
      />
      <WeekBar
        monday={start}
        range={inLine(`${format(start, 'd/M')} — ${format(end, 'd/M')}`)}
        onMove={move}
      />
      <LoadScroll
        key={monday}
        load={load}
        skeleton={[0, 1, 2].map((day) => (
          <SkeletonSec key={day} cells={2} />
        ))}
      >
        {({ menu: { mode }, meals }) => (
          <>
            <MealRequests requests={mealRequests(meals)} onAnswered={load.reload} />
            {mode === 'tableau' ? (
              <>
                <Status published={published} />
                <MenuGrid dates={dates} days={days} onType={typed ? type : undefined} />
              </>
            ) : photo ? (
              <>
                <MenuPhoto path={photo} />
                <Button
                  icon="trash-outline"
                  label={t('cantine.supprimerImage')}
                  color={`${T.red}12`}
                  textColor={T.red}
                  disabled={running !== null}
                  onPress={removePhoto}
                  style={styles.remove}
                />
              </>
            ) : (
              <EmptyState icon="image-outline" title={t('cantine.aucunMenuImage')} />
            )}
          </>
        )}
      </LoadScroll>
      {menu && (
        <FormFooter>
          <View style={styles.buttons}>
            {menu.mode === 'image' ? (
              <>
                <Action
                  icon="camera-outline"
                  label={t('cantine.prendrePhoto')}
                  loading={running === 'camera'}
                  disabled={running !== null}
                  onPress={() => replacePhoto('camera')}
                />
                <Action
                  plain
                  icon="images-outline"
                  label={t('cantine.choisirGalerie')}
                  loading={running === 'library'}
                  disabled={running !== null}
                  onPress={() => replacePhoto('library')}
                />
              </>
            ) : typed ? (
              <>
                <Action
                  plain
                  label={t('common.cancel')}
                  disabled={running !== null}
                  onPress={() => setTyped(null)}
                />
                <Action
                  label={t(running === 'save' ? 'common.saving' : 'common.save')}
                  disabled={!changed || running !== null}
                  onPress={save}
                />
              </>
            ) : (
              <>
                <Action plain label={t('cantine.modifier')} onPress={() => setTyped([])} />
                {!days.every(isBlank) && (
                  <>
                    <Action
                      plain
                      label={t('cantine.copier')}
                      loading={running === 'copy'}
                      onPress={() => copy({ start, days }, false)}
                    />
                    <Action
                      label={t(published ? 'cantine.depublier' : 'cantine.publier')}
                      color={published ? T.orange : T.green}
                      // The copy may end with a question of its own, in the place of this one.
                      disabled={running !== null}
                      onPress={() => ask(published ? 'hide' : 'publish')}
                    />
                  </>
                )}
              </>
            )}
          </View>
        </FormFooter>
      )}
      <ConfirmSheet
        {...question}
        visible={hiding || asking === 'publish'}
        title={t(hiding ? 'cantine.depublier' : 'cantine.publier')}
        message={t(hiding ? 'cantine.depublierMsg' : 'cantine.publierMsg')}
        confirmLabel={t(hiding ? 'cantine.depublier' : 'cantine.publier')}
        confirmColor={hiding ? T.orange : T.green}
        onConfirm={publish}
      />
      <ConfirmSheet
        {...question}
        visible={asking === 'copy'}
        title={`${t('cantine.copierSemaine')} ${getWeekNumber(copied.start)}`}
        message={t('cantine.copierMsg')}
        confirmLabel={t('cantine.copier')}
        onConfirm={() => copy(copied, true)}
      />
    </AboveKeyboard>
  );
}

/**
 * The plain colours are spread after the button's own props and so win over a colour passed in;
 * the shared style replaces a passed one as well.
 */
const Action = ({
  plain = false,
  ...button
}: ComponentProps<typeof Button> & { plain?: boolean }) => (
  <Button {...button} {...(plain && { color: T.card, textColor: T.blue })} style={styles.button} />
);

/** Whether the parents see this week. */
function Status({ published }: { published: boolean }) {
  const { t } = useTranslation();
  // The background appends two hex digits of opacity to this colour, 18 being about 9%, which
  // works for colours written as "#" and six digits.
  const color = published ? T.green : T.orange;
  return (
    <View style={[styles.status, { backgroundColor: `${color}18` }]}>
      <Icon name={published ? 'checkmark-circle' : 'eye-off-outline'} size={18} color={color} />
      <Text style={[styles.statusText, { color: ink(color) }]}>
        {t(published ? 'cantine.publie' : 'cantine.brouillon')}
      </Text>
    </View>
  );
}

/**
 * Buttons take at least 30% and grow to fill their row, so three fit side by side as long as the
 * two gaps of 8 fit in the remaining 10%; otherwise they wrap.
 */
const styles = StyleSheet.create({
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 40,
    marginHorizontal: 16,
    marginBottom: 12,
    borderRadius: R.cell,
  },
  statusText: { fontSize: 15, fontWeight: '600' },
  remove: { marginHorizontal: 16 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  button: { flexGrow: 1, minWidth: '30%', paddingHorizontal: 8 },
});
