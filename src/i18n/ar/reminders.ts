/*
 * Arabic texts for reminding families of unpaid invoices: message templates, the compose dialog,
 * sending results, a banner and a popup. i18next chooses a plural form by the `count` option and
 * fills the other placeholders from the options of the same call. Where a form is not listed, the
 * key without a suffix serves for it.
 */
import type { reminders as french } from '../fr/reminders.ts';
import type { Arabic } from '../types.ts';

/**
 * Arabic takes `_few` for 3 to 10, `_many` for 11 to 99 and `_other` for 100. `sentCount` has no
 * `_many`, so 11 gets the bare text with its accusative noun, while 100 gets `_other`. The forms
 * for one and two say the number in words and leave out `{{count}}`, but must keep `{{days}}` and
 * `{{amount}}`. Days stand behind a colon because the plural follows `count` alone, so a noun
 * beside `{{days}}` could not agree with it.
 */
export const reminders: Arabic<typeof french> = {
  templateDefault:
    'مرحبًا {{name}}، فاتورتكم رقم {{number}} بمبلغ {{amount}} MAD متأخرة (أيام التأخر: {{days}}). يرجى تسوية وضعيتكم. شكرًا.',
  templateGeneric: 'مرحبًا، هذا تذكير بأداء فاتورتكم. يرجى تسوية وضعيتكم. شكرًا.',
  templateBulk:
    'مرحبًا، لديكم {{count}} فاتورة متأخرة (أقصى تأخر بالأيام: {{days}})، بمجموع {{amount}} MAD. يرجى تسوية وضعيتكم. شكرًا.',
  templateBulk_one:
    'مرحبًا، لديكم فاتورة متأخرة (أيام التأخر: {{days}})، بمبلغ {{amount}} MAD. يرجى تسوية وضعيتكم. شكرًا.',
  templateBulk_two:
    'مرحبًا، لديكم فاتورتان متأخرتان (أقصى تأخر بالأيام: {{days}})، بمجموع {{amount}} MAD. يرجى تسوية وضعيتكم. شكرًا.',
  templateBulk_few:
    'مرحبًا، لديكم {{count}} فواتير متأخرة (أقصى تأخر بالأيام: {{days}})، بمجموع {{amount}} MAD. يرجى تسوية وضعيتكم. شكرًا.',
  composeTitle: 'كتابة التذكير',
  composeSingle: 'عدّل الرسالة قبل إرسالها',
  composeBulk: 'إرسال جماعي إلى {{count}} عائلة',
  composeBulk_one: 'إرسال إلى عائلة واحدة',
  composeBulk_two: 'إرسال جماعي إلى عائلتين',
  composeBulk_few: 'إرسال جماعي إلى {{count}} عائلات',
  message: 'الرسالة',
  composeHint: 'تُرسل الرسالة كما هي: راجعها قبل إرسالها.',
  send: 'إرسال',
  sentCount: 'تم إرسال {{count}} تذكيرًا ✓',
  sentCount_one: 'تم إرسال تذكير واحد ✓',
  sentCount_two: 'تم إرسال تذكيرين ✓',
  sentCount_few: 'تم إرسال {{count}} تذكيرات ✓',
  sentCount_other: 'تم إرسال {{count}} تذكير ✓',
  smsOpened: 'تم فتح SMS ✓',
  waNext: 'تم الإرسال. تابع مع العائلات الباقية ({{count}}).',
  waDone: 'تم إرسال كل التذكيرات ✓',
  noPhone: 'لا يوجد رقم هاتف',
  emailSubject: 'تذكير بالأداء',
  payer: 'أداء',
  bannerRetard: 'أيام التأخر: {{days}}',
  bulkHint: 'تتوصل كل العائلات المختارة بالرسالة نفسها.',
  waBulkHint: 'إرسال متتابع، عائلة بعد أخرى',
  smsBulkHint: 'رسالة واحدة لعدة أرقام',
  pushBulkHint: 'إشعار فوري في التطبيق',
  popupTitle: 'فواتير متأخرة',
  popupBody: 'لديك {{count}} فاتورة متأخرة (أيام التأخر: {{days}}). يرجى تسوية وضعيتك في أقرب وقت.',
  popupBody_one: 'لديك فاتورة متأخرة (أيام التأخر: {{days}}). يرجى تسوية وضعيتك في أقرب وقت.',
  popupBody_two: 'لديك فاتورتان متأخرتان (أيام التأخر: {{days}}). يرجى تسوية وضعيتك في أقرب وقت.',
  popupBody_few:
    'لديك {{count}} فواتير متأخرة (أيام التأخر: {{days}}). يرجى تسوية وضعيتك في أقرب وقت.',
  popupBodySingle: 'فاتورتك رقم {{number}} بمبلغ {{amount}} MAD متأخرة (أيام التأخر: {{days}}).',
  popupBodyMulti: '{{count}} فاتورة متأخرة (أقصى تأخر بالأيام: {{days}}).',
  popupBodyMulti_two: 'فاتورتان متأخرتان (أقصى تأخر بالأيام: {{days}}).',
  popupBodyMulti_few: '{{count}} فواتير متأخرة (أقصى تأخر بالأيام: {{days}}).',
  popupCta: 'الأداء الآن',
  popupCtaMulti: 'عرض كل الفواتير',
  popupLater: 'لاحقًا',
  facturesCount: 'فواتير',
  joursMax: 'أقصى تأخر بالأيام',
};
