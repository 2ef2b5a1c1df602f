import { HIDDEN_STUDENT_STATUSES } from './classes';
import { supabase } from './client';
import type { TablesInsert, TablesUpdate } from './database.types';
import { insertOnce } from './once';
import { allPages, type Answered, changed, done, mapped, type Result, wrap } from './result';

const OPEN = ['pending', 'acknowledged'];
const ALL = [...OPEN, 'resolved', 'cancelled'];

const TARGETS = `student:students(id, first_name, last_name, class:classes(name)),
  class:classes(id, name)`;
const REPORTER = 'reporter:users!supply_requests_reported_by_fkey(first_name, last_name)';

/** The school's catalogue of what it usually asks for. */
export const fetchSupplyItemTypes = (schoolId: string, includeInactive = false) => {
  const items = supabase.from('supply_item_types').select('*').eq('school_id', schoolId);
  return wrap((includeInactive ? items : items.eq('is_active', true)).order('sort_order'));
};
export type SupplyItemType = Answered<typeof fetchSupplyItemTypes>[number];

export const createSupplyItemType = (item: TablesInsert<'supply_item_types'>) =>
  insertOnce('supply_item_types', item);

export const updateSupplyItemType = (id: string, values: TablesUpdate<'supply_item_types'>) =>
  changed(supabase.from('supply_item_types').update(values).eq('id', id).select());

/** Takes it out of the catalogue; the requests made from it stay. */
export const deleteSupplyItemType = (id: string): Promise<Result<null>> =>
  mapped(updateSupplyItemType(id, { is_active: false }), () => null);

/** Writes all of them or, when one is refused, none: the families are told of each. */
export const createSupplyRequest = (...requests: TablesInsert<'supply_requests'>[]) =>
  done(supabase.from('supply_requests').insert(requests));

/** The urgent first, then the newest. */
export const fetchSupplyRequestsBySchool = (
  schoolId: string,
  { status = [], classId }: { status?: readonly string[]; classId?: string } = {},
) =>
  allPages((from, to) => {
    let requests = supabase
      .from('supply_requests')
      .select(`*, ${TARGETS}, ${REPORTER}`, { count: 'exact' })
      .eq('school_id', schoolId);
    if (status.length > 0) requests = requests.in('status', status);
    if (classId) requests = requests.eq('class_id', classId);
    return requests
      .order('is_urgent', { ascending: false })
      .order('created_at', { ascending: false })
      .order('id')
      .range(from, to);
  });
type SchoolSupplyRequest = Answered<typeof fetchSupplyRequestsBySchool>[number];

/**
 * What a family is asked to bring, the urgent first. The backend gives a parent the requests for the
 * own children, also for one who has left, and their classes; one for a whole class stands for each family
 * as that family left it, whatever the others have seen.
 */
export const fetchSupplyRequestsForFamily = (familyId: string, { includeAll = false } = {}) => {
  const statuses = includeAll ? ALL : OPEN;
  return mapped(
    wrap(
      supabase
        .from('supply_requests')
        .select(`*, ${TARGETS}, marks:supply_request_marks(status, marked_at)`)
        .eq('marks.family_id', familyId)
        .not('student.status', 'in', HIDDEN_STUDENT_STATUSES)
        .in('status', statuses)
        .order('is_urgent', { ascending: false })
        .order('created_at', { ascending: false }),
    ),
    (rows) =>
      rows
        .filter(({ student_id, student }) => !student_id || student)
        .map(({ marks: [mark], ...request }) => {
          const open = OPEN.includes(request.status);
          if (mark && (open || mark.status === request.status)) {
            return { ...request, status: mark.status, [`${mark.status}_at`]: mark.marked_at };
          }
          return open && request.class_id ? { ...request, status: 'pending' } : request;
        })
        .filter(({ status }) => statuses.includes(status)),
  );
};
export type FamilySupplyRequest = Answered<typeof fetchSupplyRequestsForFamily>[number];

/** Only the school is told who asked. */
export type SupplyRequest = FamilySupplyRequest & Partial<Pick<SchoolSupplyRequest, 'reporter'>>;

export const fetchSupplyRequestsByStudent = (studentId: string, includeAll = false) =>
  wrap(
    supabase
      .from('supply_requests')
      .select(`*, ${TARGETS}, ${REPORTER}`)
      .eq('student_id', studentId)
      .in('status', includeAll ? ALL : OPEN)
      .order('created_at', { ascending: false }),
  );

export const acknowledgeSupplyRequest = (id: string) =>
  done(supabase.rpc('rpc_acknowledge_supply', { p_request_id: id }));

export const resolveSupplyRequest = (id: string) =>
  done(supabase.rpc('rpc_resolve_supply', { p_request_id: id }));

export const cancelSupplyRequest = (id: string) =>
  done(supabase.rpc('rpc_cancel_supply', { p_request_id: id }));
