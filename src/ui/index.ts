/*
 * Gathers the shared interface parts under one import path, together with components of the
 * feature folders that load late. The plain re-exports are evaluated along with this module,
 * whereas `lazyLayer` and `lazyPart` get a function around `import()`, so listing a component
 * there does not load its code. A part loads when it is first drawn; a layer takes `visible` and
 * loads when that is first true. Both draw nothing until the code has arrived.
 */
import { lazyLayer, lazyPart } from './lazyLayer';

export { fullNameOf, groupNameOf, initialsOf, nameOf } from '@/i18n/names';
export { MOMENT_RING_COLORS } from '@/theme/tokens';

export { AboveKeyboard } from './AboveKeyboard';
export { AccountNumber } from './AccountNumber';
export { AnimatedPress } from './AnimatedPress';
export { AutocompleteField } from './AutocompleteField';
export { Avatar, ProfileAvatar } from './Avatar';
export { Bar } from './Bar';
export { BottomSheet } from './BottomSheet';
export { Button } from './Button';
export { CameraBadge } from './CameraBadge';
export { Cell } from './Cell';
export { CardRow } from './CardRow';
export { ChangePasswordModal } from './ChangePasswordModal';
export { ChildChips } from './ChildChips';
export type { Choice } from './choice';
export { ClassChildList } from './ClassChildList';
export { ConfirmSheet } from './ConfirmSheet';
export { type CredentialsEmailStatus, CredentialsSheet } from './CredentialsSheet';
export { DatePickerField } from './DatePickerField';
export { EmptyState } from './EmptyState';
export { ErrorRetry } from './ErrorRetry';
export { EyeButton } from './EyeButton';
export { Field, FieldNote, Input, TextField, Toggle } from './Field';
export { Figure } from './Figure';
export { FormPage } from './FormPage';
export { FormFooter, FormScroll } from './FormScroll';
export { FormSheet } from './FormSheet';
export { Icon, type IconName } from './Icon';
export { IconButton } from './IconButton';
export { IconTile } from './IconTile';
export { InputField } from './InputField';
export { Layer } from './Layer';
export { ByItself, screenLayout, useOpened } from './layers';
export { withHead, withRest } from './joinLoads';
export { JournalChoice } from './JournalChoice';
export { KpiCard } from './KpiCard';
export { LayerNotice, useNotice } from './LayerNotice';
export { LevelClassPicker } from './LevelClassPicker';
export { ListCard } from './ListCard';
export { LoadList, LoadScroll, LoadStates } from './LoadStates';
export { Logo } from './Logo';
export { MonthCalendar } from './MonthCalendar';
export { NextPage } from './NextPage';
export { NewCredentials } from './NewCredentials';
export { NewPasswordForm, useNewPassword } from './NewPasswordForm';
export { NorvelaLogo } from './NorvelaLogo';
export { openPhotos, type PhotoSource, pickPhoto } from './pickPhoto';
export { PhotoPicker } from './PhotoPicker';
export { PhotoPosition } from './PhotoPosition';
export { AddTile, Picked, PickedStrip } from './PickedStrip';
export { Pills } from './Pills';
export {
  notePress,
  PressShield,
  rootPresses,
  shieldFinger,
  skipSecondTap,
  takingOut,
  usePress,
} from './PressShield';
export { Problem } from './Problem';
export { ProgressRing } from './ProgressRing';
export { QrCode, type QrPicture } from './QrCode';
export { RowTexts } from './RowTexts';
export { ScreenHeader } from './ScreenHeader';
export { SearchField } from './SearchField';
export { SearchButton } from './search/SearchButton';
export { directionServiceKey, schoolInitials, useSchoolBrand } from './schoolBrand';
export { Sec } from './Sec';
export { SegCtrl } from './SegCtrl';
export { Skeleton, SkeletonBox } from './Skeleton';
export * from './skeletonShapes';
export { SourceTile } from './SourceTile';
export { StepBar } from './StepBar';
export { Stepper } from './Stepper';
export { type SuccessAction, SuccessSheet } from './SuccessSheet';
export { TabHeader } from './TabHeader';
export { SumField } from './SumField';
export { Switch, switchedOn } from './Switch';
export { SwitchRow } from './SwitchRow';
export { TagField } from './TagField';
export { TimePicker } from './TimePicker';
export { TL } from './TL';
export { showToast, Toast, Toasts } from './Toast';
export { useBackStep } from './useBackStep';
export { useChildWrites } from './useChildWrites';
export { useGoBack } from './useGoBack';
export { type Load, useLoad } from './useLoad';
export { useMyClasses } from './useMyClasses';
export { useNow } from './useNow';
export { type IdOf, useOneAction } from './useOneAction';
export { useOnOpening } from './useOnOpening';
export { useRowActions } from './useRowActions';
export { useOpen } from './useOpen';
export { usePages } from './usePages';
export { type PendingPhoto, type Photos, usePhotos } from './usePhotos';
export { useRowForm } from './useRowForm';
export { type Saving, useSave } from './useSave';
export { useSettled } from './useSettled';
export { useShownDay } from './useShownDay';

/**
 * While `visible` has never been true the import does not run. Afterwards the layer stays mounted
 * and is also rendered with `visible` false, so it has to hide itself.
 */
export const AnnouncementPopup = lazyLayer(() => import('@/communication/AnnouncementPopup'));
/**
 * A part has no `visible` to wait for: drawing it is what starts the load, even if it then decides
 * to show nothing.
 */
export const AnnouncementPopupHost = lazyPart(
  () => import('@/communication/AnnouncementPopupHost'),
);
/**
 * The fallback is null, so the card takes no room until its code is there, and what lies below it
 * moves down then.
 */
export const AnnouncementPostCard = lazyPart(() => import('@/communication/AnnouncementPostCard'));
export const BankInfoSheet = lazyLayer(() => import('@/billing/BankInfoSheet'));
/**
 * The second argument names the export to take; without it the default export is used. It is typed
 * as a key of the module, so an export that is renamed there must be renamed here too, and the
 * props follow from it.
 */
export const ChildDayPill = lazyPart(() => import('@/journal/ChildDayPill'), 'ChildDayPill');
export const ChildMedicalAlerts = lazyPart(
  () => import('@/children/parts/ChildMedicalAlerts'),
  'ChildMedicalAlerts',
);
export const ChildProfileHeroPastel = lazyPart(
  () => import('@/children/parts/ChildProfileHeroPastel'),
  'ChildProfileHeroPastel',
);
/**
 * Whether a layer has been wanted is remembered per mounted wrapper. If the parent unmounts the
 * wrapper, the state of the layer is lost, but its code stays loaded.
 */
export const ContractPopup = lazyLayer(() => import('@/contracts/ContractPopup'));
/**
 * The wrapper notes a first `visible` during that same render, so the sheet is not held back by an
 * extra effect.
 */
export const DayReportSheet = lazyLayer(() => import('@/journal/DayReportSheet'));
export const KidsPickerSheet = lazyLayer(() => import('@/children/KidsPickerSheet'));
/**
 * The module is called differently from its export, so the name has to be given.
 */
export const MenuSoonIllustration = lazyPart(
  () => import('@/bookings/parts/MenuSoon'),
  'MenuSoonIllustration',
);
/**
 * React keeps the loaded component, so one load serves all rings, and those drawn later need not
 * wait for it again.
 */
export const MomentRing = lazyPart(() => import('@/moments/MomentRing'), 'MomentRing');
export const MomentStrip = lazyPart(() => import('@/moments/MomentStrip'), 'MomentStrip');
export const MomentUploadPill = lazyPart(
  () => import('@/moments/MomentUploadPill'),
  'MomentUploadPill',
);
export const MomentViewer = lazyLayer(() => import('@/moments/MomentViewer'));
/**
 * What the drawer holds in its state survives closing and opening again, as long as this wrapper
 * stays mounted.
 */
export const ParentMenuDrawer = lazyLayer(
  () => import('@/homes/ParentMenuDrawer'),
  'ParentMenuDrawer',
);
export const ParentSettingsSheet = lazyLayer(
  () => import('@/homes/ParentSettingsSheet'),
  'ParentSettingsSheet',
);
export const PhotoPostCard = lazyPart(() => import('@/journal/PhotoPostCard'), 'PhotoPostCard');
/**
 * Lies in this folder and still loads late, like the layers of the feature folders.
 */
export const PhotoViewer = lazyLayer(() => import('./photos/PhotoViewer'));
export const ReminderPopup = lazyLayer(() => import('@/billing/ReminderPopup'));
export const ReminderTicker = lazyPart(() => import('@/homes/ReminderTicker'), 'ReminderTicker');
/**
 * `SearchButton` is a plain export and can be drawn at once, while the palette it belongs with
 * comes on its first opening.
 */
export const SearchPalette = lazyLayer(() => import('./search/SearchPalette'));
export const UploadSignedContractSheet = lazyLayer(
  () => import('@/contracts/UploadSignedContractSheet'),
);
/**
 * Each use has a Suspense boundary of its own, so an image that waits for its code does not blank
 * what is drawn beside it. A failed load is not caught there; it is thrown to the nearest error
 * boundary.
 */
export const ZoomableImage = lazyPart(() => import('./photos/ZoomableImage'), 'ZoomableImage');
