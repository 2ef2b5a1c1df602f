/*
 * Collects photos and PDF files as an ordered list of pages, lets the person reorder or remove
 * them, and turns them into one PDF to preview or upload. Picking, previewing and uploading share
 * one runner, whose running value blocks the page list and the buttons. Preview and upload both
 * get their PDF from file(), which builds it again only if the pages array is a different one.
 * Uploading first asks for confirmation, and its success empties the list before the caller is
 * told.
 */
import { Image } from 'expo-image';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { failed, ok, type Result } from '@/data/result';
import { choosePhotos, takePhoto } from '@/device/camera';
import { choosePdf } from '@/device/documents';
import { sharePdfFile } from '@/device/print';
import { withSystemUi } from '@/session/appLock';
import { ink, S, T } from '@/theme/tokens';
import {
  BottomSheet,
  Button,
  ConfirmSheet,
  EmptyState,
  Icon,
  IconButton,
  type IconName,
  Problem,
  SourceTile,
  takingOut,
  useOneAction,
} from '@/ui';

import { uploadSignedContract } from './contractPdf';
import { buildPdf, type PaperPage } from './paperPdf';

type Props = {
  visible: boolean;
  onClose: () => void;
  contractId: string | null;
  uploadedBy: string | null;
  onSuccess: () => void;
};

/**
 * Limits one visit to the gallery, not the whole list: pages from several picks and from the
 * camera add up.
 */
const MOST_PHOTOS = 20;

/** Gathers the pages of a contract signed on paper and stores them as one PDF. */
export default function UploadSignedContractSheet({
  visible,
  onClose,
  contractId,
  uploadedBy,
  onSuccess,
}: Props) {
  const { t } = useTranslation();
  // The order of this array is the order given to buildPdf. Each change has to create a new array,
  // because file() recognises a change by identity; a page moved in place would leave the old PDF
  // in use.
  const [pages, setPages] = useState<readonly PaperPage[]>([]);
  const [asking, setAsking] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  // Keeps the last built file together with the exact array it was built from. A ref is enough,
  // since nothing on the screen depends on it.
  const built = useRef<{ pages: readonly PaperPage[]; uri: string } | null>(null);
  // Messages from the runner land in problem and are shown inside the sheet, above its buttons.
  const { running, run } = useOneAction({ tell: setProblem });

  const pick = (kind: PaperPage['kind'], choose: () => Promise<{ uri: string }[] | null>) =>
    run(
      'pick',
      async () => {
        const picked = await withSystemUi(choose);
        // Only null counts as a refused permission. An empty list, such as the PDF source gives
        // when no document comes back, adds no page and raises no problem.
        if (!picked) return failed(t('common.permissionDenied'));
        // The updater form appends to the list as it stands when the picker returns, not as it was
        // when the button was pressed.
        setPages((now) => [...now, ...picked.map(({ uri }) => ({ uri, kind }))]);
        return ok(null);
      },
      { stores: false },
    );
  // Exchanges a page with the one after it, so [a, b, c] with index 1 becomes [a, c, b]. The index
  // must not be that of the last page: moving up passes index - 1, and the last page gets no
  // handler for moving down.
  const swap = (index: number) =>
    setPages([
      ...pages.slice(0, index),
      pages[index + 1]!,
      pages[index]!,
      ...pages.slice(index + 2),
    ]);

  /** The file of the last preview, unless the pages have changed since. */
  async function file(): Promise<Result<string>> {
    if (built.current?.pages === pages) return ok(built.current.uri);
    try {
      // The ref is assigned only after the build has finished, so a failed build leaves the
      // earlier entry, which still belongs to its own pages.
      built.current = { pages, uri: await buildPdf(pages) };
      return ok(built.current.uri);
    } catch (error) {
      // An Error with an empty message, or a thrown value that is no Error, falls back to the
      // general text.
      return failed((error instanceof Error && error.message) || t('common.error'));
    }
  }
  const preview = () =>
    run(
      'preview',
      async () => {
        const pdf = await file();
        // Nothing is shared when the build failed; the failure is returned below, so the runner
        // can report it.
        if (pdf.error === null)
          await withSystemUi(() => sharePdfFile(pdf.data, t('contract.actionPreviewPaper')));
        return pdf;
      },
      { stores: false },
    );
  const upload = () => {
    setAsking(false);
    // Both ids are needed for storing. If either is null, it ends here with the question closed
    // and the pages kept.
    if (!contractId || !uploadedBy) return;
    run(
      'upload',
      async (idOf) => {
        const pdf = await file();
        return pdf.error === null
          ? uploadSignedContract(contractId, pdf.data, uploadedBy, idOf())
          : pdf;
      },
      {
        success: t('contract.toastUploadOk'),
        done: () => {
          setPages([]);
          onSuccess();
        },
      },
    );
  };

  return (
    <BottomSheet
      visible={visible}
      onClose={() => {
        // Closed while it sends, it could not tell a failure.
        if (running === 'upload') return;
        // The state outlives hiding for as long as the sheet stays mounted, so pages and problem
        // are emptied here; otherwise they would reappear at the next opening.
        setPages([]);
        setProblem(null);
        onClose();
      }}
      title={t('contract.actionUploadPaper')}
    >
      <View pointerEvents={running ? 'none' : 'auto'}>
        <View style={styles.sources}>
          <SourceTile
            icon="camera-outline"
            label={t('common.camera')}
            onPress={() => pick('image', takePhoto)}
          />
          <SourceTile
            icon="images-outline"
            label={t('common.gallery')}
            onPress={() => pick('image', () => choosePhotos(MOST_PHOTOS))}
          />
          <SourceTile
            icon="document-outline"
            label="PDF"
            onPress={() => pick('pdf', async () => [await choosePdf()].flatMap((one) => one ?? []))}
          />
        </View>
        {pages.length === 0 && <EmptyState icon="scan-outline" title={t('common.noData')} />}
        {pages.map((page, index) => (
          <Page
            key={`${page.uri}-${index}`}
            page={page}
            number={index + 1}
            onUp={index > 0 ? () => swap(index - 1) : undefined}
            onDown={index < pages.length - 1 ? () => swap(index) : undefined}
            onRemove={() => setPages(pages.filter((_, other) => other !== index))}
          />
        ))}
      </View>
      <Problem text={problem} />
      {pages.length > 0 && (
        <View style={styles.actions}>
          <Button
            icon="eye-outline"
            label={t('contract.actionPreviewPaper')}
            color={`${T.blue}12`}
            textColor={T.blue}
            loading={running === 'preview'}
            disabled={running === 'upload'}
            onPress={preview}
          />
          <Button
            icon="checkmark-circle-outline"
            label={t('contract.confirmUploadPaper')}
            color={T.green}
            loading={running === 'upload'}
            disabled={running === 'preview'}
            onPress={() => setAsking(true)}
            style={styles.confirm}
          />
        </View>
      )}
      <ConfirmSheet
        visible={asking}
        onClose={() => setAsking(false)}
        message={t('contract.confirmUploadMessage')}
        confirmColor={T.green}
        onConfirm={upload}
      />
    </BottomSheet>
  );
}

type PageProps = {
  page: PaperPage;
  number: number;
  onUp?: () => void;
  onDown?: () => void;
  onRemove: () => void;
};

/**
 * One row of the list. The parent leaves out onUp for the first page and onDown for the last, and
 * the page itself never checks its position.
 */
function Page({ page: { uri, kind }, number, onUp, onDown, onRemove }: PageProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.page}>
      <Text style={styles.number}>{number}</Text>
      {kind === 'image' ? (
        <Image accessibilityLabel="" source={uri} contentFit="cover" style={styles.thumb} />
      ) : (
        <View style={[styles.thumb, styles.pdf]}>
          <Icon name="document-text-outline" size={22} color={T.red} />
        </View>
      )}
      <Text style={styles.name}>{kind === 'image' ? t('journal.photo') : 'PDF'}</Text>
      <Tool icon="chevron-up" label={t('contract.pageUp')} onPress={onUp} />
      <Tool icon="chevron-down" label={t('contract.pageDown')} onPress={onDown} />
      <Tool
        icon="trash-outline"
        label={t('common.delete')}
        color={T.red}
        onPress={takingOut(onRemove)}
      />
    </View>
  );
}

type ToolProps = { icon: IconName; label: string; color?: string; onPress?: () => void };

/**
 * A missing onPress disables the button but keeps it in place, so the tools stay aligned from row
 * to row.
 */
const Tool = ({ icon, label, color = T.blue, onPress }: ToolProps) => (
  <IconButton
    icon={icon}
    label={label}
    size={20}
    color={color}
    disabled={!onPress}
    onPress={onPress}
    style={styles.tool}
  />
);

const styles = StyleSheet.create({
  sources: { flexDirection: 'row', gap: 8, marginBottom: 8 },
  page: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 64,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  number: { minWidth: 24, fontSize: 15, fontWeight: '600', color: ink(T.placeholder) },
  thumb: { width: 40, height: 52, marginEnd: 12, borderRadius: 6, backgroundColor: T.bg },
  pdf: { alignItems: 'center', justifyContent: 'center' },
  name: { flex: 1, fontSize: 15, color: T.label },
  tool: { width: 44, height: 48 },
  actions: { gap: 10, marginTop: 20 },
  confirm: { minHeight: 54 },
});
