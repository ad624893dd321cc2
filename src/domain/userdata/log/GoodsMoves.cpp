/*
 * Holds the program's one subject for goods moves, made on first use, so it exists whoever asks
 * first.
 */
#include "domain/userdata/log/GoodsMoves.h"

Subject<GoodsMove>& GoodsMoves() {
  static Subject<GoodsMove> moves;
  return moves;
}
