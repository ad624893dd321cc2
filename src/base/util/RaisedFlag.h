#pragma once

/// Says that an operation runs, however it ends.
class RaisedFlag {
public:
  explicit RaisedFlag(bool& flag) : _flag(flag) { _flag = true; }
  ~RaisedFlag() { _flag = false; }
  RaisedFlag(const RaisedFlag&) = delete;

private:
  bool& _flag;
};
