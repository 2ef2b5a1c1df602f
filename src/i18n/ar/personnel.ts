import type { personnel as french } from '../fr/personnel.ts';
import type { Arabic } from '../types.ts';

export const personnel: Arabic<typeof french> = {
  accesClasses: 'الاطلاع على الأقسام',
  toutesClasses: 'الاطلاع على كل الأقسام',
  toutesClassesHint:
    'عند التفعيل، يرى هذا الأستاذ كل أقسام المدرسة (الحضور، اليوميات، الصور، ملفات الأطفال).',
  scopeAssignedHint: 'يقتصر على الأقسام المحددة في «التعيينات». لا يمكن للأستاذ رؤية باقي الأطفال.',
  roleInchange: 'تعذر تغيير الدور. حُفظت المعطيات الأخرى.',
};
