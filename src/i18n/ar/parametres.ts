/*
 * Arabic texts for a settings screen: group headings, a description for each kind of setting, and
 * hints for fields to fill in. The French twin is imported as a type, so this module does not load
 * it at run time.
 */
import type { parametres as french } from '../fr/parametres.ts';
import type { Arabic } from '../types.ts';

/**
 * The annotation ties the keys to the French dictionary: a key missing here, or one unknown there,
 * fails the type check. `exempleRib` states the expected length, 24 digits, where the other
 * `exemple…` texts show a sample.
 */
export const parametres: Arabic<typeof french> = {
  groupeEtablissement: 'المؤسسة',
  groupeFacturation: 'الفوترة',
  groupeServices: 'الخدمات',
  groupePresence: 'الحضور',
  groupeCommunication: 'التواصل',
  descMessagerie: 'السماح لأولياء الأمور بمراسلة الإدارة والأساتذة',
  descInfos: 'الاسم، الشعار، العنوان، المعلومات الضريبية (ICE، IF…)',
  descAnnee: 'التواريخ، الشهور المفوترة، الانتقال',
  descContrat: 'نموذج العقد والتوقيع الإلكتروني',
  descRib: 'رقم RIB الظاهر في الفواتير والعقود',
  descFrais: 'تعريفة كل نوع من الرسوم حسب المستوى',
  descReductions: 'تخفيضات مخصصة أو حسب المدة، وعدد الشهور',
  descAuto: 'إنشاء الفواتير الشهرية تلقائيًا',
  descRelances: 'تذكيرات بالفواتير غير المؤداة: إشعار، شريط، نافذة',
  descCantine: 'ثمن الوجبة بدون اشتراك وأجل الحجز',
  descGarde: 'فترات الحراسة وعدد الأماكن',
  descApporter: 'قائمة اللوازم التي تُطلب من أولياء الأمور',
  configure: 'تم الإعداد',
  aConfigurer: 'يلزم الإعداد',
  nomEcole: 'اسم المؤسسة',
  exempleBanque: 'مثال: البنك الوطني',
  exempleTitulaire: 'مثال: STE NOM ACADEMY SARL',
  exempleRib: '24 رقمًا',
};
