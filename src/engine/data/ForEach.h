#pragma once

// FOR_EACH(Macro, Shared, a, b, c) writes Macro(Shared, a) Macro(Shared, b) Macro(Shared, c), for up to some
// 340 arguments: some tables have more columns than the ready-made macros bear.
#define FOR_EACH(macro, shared, ...) __VA_OPT__(EXPAND(FOR_EACH_STEP(macro, shared, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, shared, first, ...) \
    macro(shared, first) __VA_OPT__(FOR_EACH_AGAIN PARENTHESES(macro, shared, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
#define PARENTHESES ()

#define EXPAND(...) EXPAND4(EXPAND4(EXPAND4(EXPAND4(__VA_ARGS__))))
#define EXPAND4(...) EXPAND3(EXPAND3(EXPAND3(EXPAND3(__VA_ARGS__))))
#define EXPAND3(...) EXPAND2(EXPAND2(EXPAND2(EXPAND2(__VA_ARGS__))))
#define EXPAND2(...) EXPAND1(EXPAND1(EXPAND1(EXPAND1(__VA_ARGS__))))
#define EXPAND1(...) __VA_ARGS__
