#include "ui/binding/nodes/ConditionalNodes.h"

#include "engine/assets/Sprite.h"
#include "engine/language/DateTime.h"

namespace {

#define NODE_OF(Name, ...)            \
  class Name : public __VA_ARGS__ {}; \
  MEMBERS(Name)

NODE_OF(ConditionalBool, Conditional<bool>)
NODE_OF(ConditionalColour, Conditional<Colour>)
NODE_OF(ConditionalDateTime, Conditional<DateTime>)
NODE_OF(ConditionalFloat, Conditional<float>)
NODE_OF(ConditionalInt, Conditional<int>)
NODE_OF(ConditionalLong, Conditional<std::int64_t>)
NODE_OF(ConditionalSprite, Conditional<Handle<Sprite>>)
NODE_OF(ConditionalString, Conditional<std::string>)
NODE_OF(ConditionalTimeSpan, Conditional<TimeSpan>)
NODE_OF(ConditionalVector3, Conditional<Vector3>)

NODE_OF(NumberConditionalColour, NumberConditional<Colour>)

NODE_OF(ConstantBool, Constant<bool>)
NODE_OF(ConstantColour, Constant<Colour>)
NODE_OF(ConstantFloat, Constant<float>)
NODE_OF(ConstantInt, Constant<int>)
NODE_OF(ConstantLong, Constant<std::int64_t>)
NODE_OF(ConstantSprite, Constant<Handle<Sprite>>)
NODE_OF(ConstantString, Constant<std::string>)
NODE_OF(ConstantVector3, Constant<Vector3>)

}  // namespace
