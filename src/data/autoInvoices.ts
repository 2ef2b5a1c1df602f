import { supabase } from './client';
import type { Tables } from './database.types';
import { mapped, record, type Result, wrap } from './result';
import { configGroup } from './schoolConfig';

export const [fetchAutoInvoiceConfig, updateAutoInvoiceConfig] = configGroup(
  'auto_invoice_enabled',
  'auto_invoice_day',
  'auto_invoice_trimestre_months',
  'auto_invoice_semestre_months',
);

/** What a run has not billed: the backend's French line, and what a phone needs to word it itself. */
export type AutoInvoiceError = {
  error: string;
  kind?: string;
  /** The child's. */
  name?: string;
  service?: string;
  year?: string;
  month?: string;
  number?: number;
};
export type AutoInvoiceResult = {
  dry_run: boolean;
  invoices_created: number;
  invoices_skipped: number;
  total_amount: number;
  errors: AutoInvoiceError[];
};
export type AutoInvoiceRun = Omit<Tables<'auto_invoice_runs'>, 'errors'> &
  Pick<AutoInvoiceResult, 'errors'>;

/** Invoices what no invoice of the month bills yet; a dry run only tells. */
export const autoGenerateInvoices = (
  schoolId: string,
  period: string,
  dryRun = false,
  triggeredBy?: string,
) =>
  record<AutoInvoiceResult>(
    supabase.rpc('auto_generate_invoices', {
      p_school_id: schoolId,
      p_period: period,
      p_dry_run: dryRun,
      p_triggered_by: triggeredBy,
    }),
  );

export const fetchAutoInvoiceRuns = (
  schoolId: string,
  limit = 20,
): Promise<Result<AutoInvoiceRun[]>> =>
  mapped(
    wrap(
      supabase
        .from('auto_invoice_runs')
        .select()
        .eq('school_id', schoolId)
        .order('created_at', { ascending: false })
        .limit(limit),
    ),
    (runs) => runs as AutoInvoiceRun[],
  );
