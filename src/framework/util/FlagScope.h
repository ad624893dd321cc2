#pragma once

/// Keeps a flag set for as long as it lives, however the work ends. It must not outlive the flag.
class [[nodiscard]] FlagScope {
public:
  explicit FlagScope(bool& flag) : _flag(flag) { _flag = true; }
  FlagScope(const FlagScope&) = delete;
  ~FlagScope() { _flag = false; }

private:
  bool& _flag;
};
