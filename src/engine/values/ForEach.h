/*
 * Applies a macro to each argument in turn; as a macro cannot expand inside itself, each step
 * leaves the next call incomplete for a later scan to finish.
 */
#pragma once

// FOR_EACH(m, c, x, y, z) gives m(c, x) m(c, y) m(c, z), for up to 256 arguments.
#define FOR_EACH(macro, fixed, ...) \
  __VA_OPT__(FOR_EACH_EXPAND(FOR_EACH_STEP(macro, fixed, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, fixed, first, ...) \
  macro(fixed, first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_PARENS(macro, fixed, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
#define FOR_EACH_PARENS ()
// Four nested calls on each of four levels give 4 * 4 * 4 * 4 = 256 innermost scans.
#define FOR_EACH_EXPAND(...) \
  FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(__VA_ARGS__))))
#define FOR_EACH_EXPAND4(...) \
  FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(__VA_ARGS__))))
#define FOR_EACH_EXPAND3(...) \
  FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(__VA_ARGS__))))
#define FOR_EACH_EXPAND2(...) \
  FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(__VA_ARGS__))))
#define FOR_EACH_EXPAND1(...) __VA_ARGS__

#define UNIQUE_NAME(name) UNIQUE_NAME1(name, __COUNTER__)
// This layer lets __COUNTER__ turn into its number before ## joins it.
#define UNIQUE_NAME1(name, number) UNIQUE_NAME2(name, number)
#define UNIQUE_NAME2(name, number) name##number
