import type { FeeType, LevelFee } from '@/data/fees';

export type Level = { id: string; name: string };

const LEFT_OUT = 'Transport';

/** What each fee costs on the levels, and the levels that have no price for it yet. */
export const feeGrid = (
  feeTypes: readonly FeeType[],
  levelFees: readonly LevelFee[],
  levels: readonly Level[],
) =>
  feeTypes
    .filter(({ name }) => name !== LEFT_OUT)
    .map((feeType) => {
      const fees = levelFees.filter((fee) => fee.fee_type_id === feeType.id);
      return {
        feeType,
        fees,
        missing: levels.filter(({ id }) => !fees.some((fee) => fee.level_id === id)),
      };
    });
export type FeeSection = ReturnType<typeof feeGrid>[number];
