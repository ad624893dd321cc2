#include <cstdio>

#include "tools/playtest/Plan.h"

/// Plays the real game without a screen.
int main(int count, char** arguments) {
  const auto plan = Plan::Read(count, arguments);
  if (!plan) return std::fputs(Plan::Usage(), stderr), 2;
  return plan->Play();
}
