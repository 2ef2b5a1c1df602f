/*
 * Arabic wording for refused operations, one message per cause, typed against the French set.
 * amountExceedsRemaining is for a sum above what is left, whereas amountFullyCovered says that
 * confirmed and pending payments together already cover the amount.
 */
import type { apiError as french } from '../fr/apiError.ts';
import type { Arabic } from '../types.ts';

export const apiError: Arabic<typeof french> = {
  napAlreadyInProgress: 'القيلولة جارية بالفعل',
  alreadyCheckedIn: 'تم تسجيل وصول الطفل اليوم من قبل',
  invoiceNotFound: 'الفاتورة غير موجودة',
  invoiceAlreadyPaid: 'تم أداء الفاتورة من قبل',
  invoiceCancelled: 'الفاتورة ملغاة',
  cannotCancelWithPayments: 'لا يمكن إلغاء فاتورة لها أداءات مؤكدة',
  duplicateInvoice: 'توجد فاتورة لهذا الطفل في هذه الفترة',
  amountExceedsRemaining: 'المبلغ أكبر من الباقي',
  amountFullyCovered: 'المبلغ مغطى بالكامل (المؤكد + ما هو في الانتظار)',
  noActiveSchoolYear: 'لا توجد سنة دراسية نشطة',
  cannotDeleteClassWithStudents: 'لا يمكن حذف مجموعة فيها أطفال نشطون',
  dossierNotFound: 'الملف غير موجود',
  studentCreateError: 'تعذّر إنشاء ملف الطفل',
};
