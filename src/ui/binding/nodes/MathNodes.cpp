/*
 * Makes the nodes that calculate with numbers and convert them. The two macros paste an expression
 * into an override of Compute; the templates of the header read the inputs, call it and write
 * Output. Vector2Splitter has two outputs and so brings its own Refresh.
 */
#include "ui/binding/nodes/MathNodes.h"

#include "engine/language/Numbers.h"

namespace {

// Whole numbers wrap.
#define MATH_NODE(Name, In, Out, result)                                    \
  class Name : public MathNode<In, Out> {                                   \
    Out Compute(In first, In second) const override { return Out(result); } \
  };                                                                        \
  MEMBERS(Name)

// The result is turned into Out only after it has been worked out in the type of the operands.
// That is why MathDivide casts both numbers first: 1 and 4 give 0.25, where whole numbers would
// give 0.
MATH_NODE(MathAdd, int, int, first + second)
MATH_NODE(MathAddFloat, float, float, first + second)
MATH_NODE(MathAddLong, std::int64_t, std::int64_t, first + second)
MATH_NODE(MathSubtract, int, int, first - second)
MATH_NODE(MathSubtractFloat, float, float, first - second)
MATH_NODE(MathSubtractLong, std::int64_t, std::int64_t, first - second)
MATH_NODE(MathMultiply, int, int, first* second)
MATH_NODE(MathMultiplyFloat, float, float, first* second)
MATH_NODE(MathMax, float, float, first > second ? first : second)
MATH_NODE(MathMin, float, float, first < second ? first : second)
MATH_NODE(MathMaxInt, int, int, first > second ? first : second)
/// By 0 it gives infinity.
MATH_NODE(MathDivide, int, float, float(first) / float(second))
/// By 0 it gives 0.
MATH_NODE(MathDivideLong, std::int64_t, float, second == 0 ? 0 : float(first) / float(second))
MATH_NODE(VectorDistance, Vector2, float, std::hypot(first.x - second.x, first.y - second.y))

#define CONVERSION_NODE(Name, In, Out, result)              \
  class Name : public ConversionNode<In, Out> {             \
    Out Compute(In input) const override { return result; } \
  };                                                        \
  MEMBERS(Name)

CONVERSION_NODE(MathFloor, float, int, FloorToInt(input))
CONVERSION_NODE(MathAbs, int, int, input < 0 ? -input : input)
CONVERSION_NODE(IntToSingle, int, float, float(input))
CONVERSION_NODE(SingleToInt, float, int, ToInt(input))

class Vector2Splitter : public BinderNode {
 public:
  BindReference First;
  Bindable<float> X, Y;

  void Refresh() override {
    // Read once, so both parts come from the same vector.
    const Vector2 both = Read<Vector2>(First);
    X = both.x;
    Y = both.y;
  }
};
MEMBERS(Vector2Splitter, First, X, Y)

}  // namespace
