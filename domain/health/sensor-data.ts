/** Bluetooth's standard profiles send their figures in these forms. */

/** Beats per minute; nothing while the sensor has no contact with the skin. */
export function heartRateIn(data: DataView): number | undefined {
  const flags = data.getUint8(0);
  const hasNoContact = (flags & 0b110) === 0b100;
  const rate = flags & 1 ? data.getUint16(1, true) : data.getUint8(1);
  return hasNoContact || !rate ? undefined : rate;
}

const KPA = 7.50062;

/** 12 bits of digits and 4 of a power of ten; the largest few stand for "no figure". */
function shortFloat(data: DataView, offset: number): number | undefined {
  const bits = data.getInt16(offset, true);
  const [digits, power] = [(bits << 20) >> 20, bits >> 12];
  return digits >= 0x7fe || digits <= -0x7fe ? undefined : digits * 10 ** power;
}

/** Systolic and diastolic in mmHg, with a colon between. */
export function bloodPressureIn(data: DataView): string | undefined {
  const unit = data.getUint8(0) & 1 ? KPA : 1;
  const figures = [shortFloat(data, 1), shortFloat(data, 3)];
  return figures.every((one) => one) ? figures.map((one) => Math.round(one! * unit)).join(':') : undefined;
}
