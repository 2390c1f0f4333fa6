#pragma once

/// FOR_EACH(MACRO, context, a, b, c) expands to MACRO(context, a) MACRO(context, b) MACRO(context, c). It
/// takes 0 to 342 arguments.
#define FOR_EACH(macro, context, ...) __VA_OPT__(FOR_EACH_EXPAND(FOR_EACH_STEP(macro, context, __VA_ARGS__)))
#define FOR_EACH_STEP(macro, context, first, ...) \
    macro(context, first) __VA_OPT__(FOR_EACH_AGAIN FOR_EACH_PARENTHESES(macro, context, __VA_ARGS__))
#define FOR_EACH_AGAIN() FOR_EACH_STEP
#define FOR_EACH_PARENTHESES ()
#define FOR_EACH_EXPAND(...) \
    FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(FOR_EACH_EXPAND4(__VA_ARGS__))))
#define FOR_EACH_EXPAND4(...) \
    FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(FOR_EACH_EXPAND3(__VA_ARGS__))))
#define FOR_EACH_EXPAND3(...) \
    FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(FOR_EACH_EXPAND2(__VA_ARGS__))))
#define FOR_EACH_EXPAND2(...) \
    FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(FOR_EACH_EXPAND1(__VA_ARGS__))))
#define FOR_EACH_EXPAND1(...) __VA_ARGS__
