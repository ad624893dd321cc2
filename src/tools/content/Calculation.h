#pragma once
#include <functional>
#include <string_view>

/// Works out what a cell of a table says: "round(Price * Growth^(Level - 1), 10)".
///
/// Numbers, names, + - * / ^, comparisons (1 where they hold, else 0), brackets, and these functions:
///   round(x)  round(x, step)  floor(x)  ceil(x)  sqrt(x)  min(a, b, …)  max(a, b, …)
///   if(condition, then, else)    pick(n, first, second, …)
///
/// `valueOf` gives the numbers behind names. Throws `DataError` for anything that isn't a calculation or has no finite
/// result.
double Calculate(std::string_view text, const std::function<double(std::string_view name)>& valueOf);
