/*
 * Arabic texts about which classes a staff member may consult, and about a role change that failed
 * while the other data was saved.
 */
import type { personnel as french } from '../fr/personnel.ts';
import type { Arabic } from '../types.ts';

export const personnel: Arabic<typeof french> = {
  accesClasses: 'الاطلاع على الأقسام',
  toutesClasses: 'الاطلاع على كل الأقسام',
  toutesClassesHint:
    'عند التفعيل، يمكن الاطلاع على كل أقسام المدرسة (الحضور، اليوميات، الصور، ملفات الأطفال).',
  scopeAssignedHint: 'يقتصر الاطلاع على الأقسام المحددة في «التعيينات»، ولا يشمل باقي الأطفال.',
  roleInchange: 'تعذر تغيير الدور. حُفظت المعطيات الأخرى.',
};
