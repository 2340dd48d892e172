/*
 * Lets the numbers of each filter be reached by name. Each `properties` pairs texts with the
 * fields of its own class in a static table, built at the first call and shared by all objects of
 * that class. The entries refer to members, not to the values of one object, so the table stays
 * right while the numbers change. The limits of the numbers are not entered here.
 */
#include "platform/draw3d/view/filter.h"

#include "base/properties/properties_builder.h"

namespace platform::draw3d {

using base::PropertyTable;

// The texts are separate from the C++ names: renaming a field leaves the name that callers use as
// it was.
const PropertyTable& BloomFilter::properties() const {
  using F = BloomFilter;
  // Being static, the table outlives the call, so returning a reference to it is valid.
  static const PropertyTable table = PropertyTable::Of<F>("bloom")
                                         .Number<&F::blurX>("blurX")
                                         .Number<&F::blurY>("blurY")
                                         .Number<&F::threshold>("threshold")
                                         .Number<&F::exposure>("exposure")
                                         .Number<&F::quality>("quality");
  return table;
}

const PropertyTable& HueSaturationFilter::properties() const {
  using F = HueSaturationFilter;
  // `kind` is left out, as in the other tables: it is const and fixed by the constructor.
  static const PropertyTable table = PropertyTable::Of<F>("hue and saturation")
                                         .Number<&F::saturation>("saturation")
                                         .Number<&F::r>("r")
                                         .Number<&F::g>("g")
                                         .Number<&F::b>("b");
  return table;
}

const PropertyTable& RadialBlurFilter::properties() const {
  using F = RadialBlurFilter;
  static const PropertyTable table = PropertyTable::Of<F>("radial blur")
                                         .Number<&F::intensity>("intensity")
                                         .Number<&F::glowGamma>("glowGamma")
                                         .Number<&F::blurStart>("blurStart")
                                         .Number<&F::blurWidth>("blurWidth")
                                         .Number<&F::cx>("cx")
                                         .Number<&F::cy>("cy");
  return table;
}

const PropertyTable& GodRaysFilter::properties() const {
  using F = GodRaysFilter;
  // numSteps is a float although it counts, so it is entered like the rest and can pass through
  // fractions when animated.
  static const PropertyTable table = PropertyTable::Of<F>("god rays")
                                         .Number<&F::numSteps>("numSteps")
                                         .Number<&F::x>("x")
                                         .Number<&F::y>("y")
                                         .Number<&F::decay>("decay")
                                         .Number<&F::exposure>("exposure")
                                         .Number<&F::weight>("weight")
                                         .Number<&F::density>("density");
  return table;
}

const PropertyTable& ColorMatrixFilter::properties() const {
  using F = ColorMatrixFilter;
  // Names need to differ only within one table: `saturation` also stands in that of
  // HueSaturationFilter, for another field.
  static const PropertyTable table = PropertyTable::Of<F>("colour matrix")
                                         .Number<&F::saturation>("saturation")
                                         .Number<&F::contrast>("contrast")
                                         .Number<&F::brightness>("brightness")
                                         .Number<&F::hue>("hue");
  return table;
}

const PropertyTable& TiltShiftFilter::properties() const {
  using F = TiltShiftFilter;
  // A new field of a filter needs an entry in its table to be reachable by name.
  static const PropertyTable table =
      PropertyTable::Of<F>("tilt shift").Number<&F::amount>("amount").Number<&F::center>("center");
  return table;
}

}  // namespace platform::draw3d
