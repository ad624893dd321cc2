#pragma once
// EACH(M, a, b, c) expands to M(a) M(b) M(c), for up to 256 arguments.

#define PARENTHESES ()
#define EXPAND(...) EXPAND_3(EXPAND_3(EXPAND_3(EXPAND_3(__VA_ARGS__))))
#define EXPAND_3(...) EXPAND_2(EXPAND_2(EXPAND_2(EXPAND_2(__VA_ARGS__))))
#define EXPAND_2(...) EXPAND_1(EXPAND_1(EXPAND_1(EXPAND_1(__VA_ARGS__))))
#define EXPAND_1(...) EXPAND_0(EXPAND_0(EXPAND_0(EXPAND_0(__VA_ARGS__))))
#define EXPAND_0(...) __VA_ARGS__

#define EACH(macro, ...) __VA_OPT__(EXPAND(EACH_STEP(macro, __VA_ARGS__)))
#define EACH_STEP(macro, argument, ...) macro(argument) __VA_OPT__(EACH_AGAIN PARENTHESES(macro, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP
