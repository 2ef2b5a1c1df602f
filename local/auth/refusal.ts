export class Refusal extends Error {
  readonly status: number;
  /** One of the platform's published error codes. */
  readonly code: string;
  /** What a weak password lacks. */
  readonly reasons: string[] | undefined;

  constructor(status: number, code: string, message: string, reasons?: string[]) {
    super(message);
    this.status = status;
    this.code = code;
    this.reasons = reasons;
  }
}
