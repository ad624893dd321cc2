#pragma once
#include <gtest/gtest.h>

#include "tools/driver/Driver.h"

/// The game for one test, played through the driver. Any error that is reported, by the game or its server, fails the
/// test; one that is meant to come is taken by `TakeErrors`.
///
///   TEST(Shop, SellsOnceOnADoubleTap) {
///     TestGame game;
///     game.Open<ShopPopup>();
///     game.DoubleTap("buy");
///     EXPECT_EQ(game.TextOf("coins"), "70");
///   }
class TestGame : public Driver {
public:
  TestGame() = default;
  explicit TestGame(Options options) : Driver(std::move(options)) {}
  ~TestGame() {
    Close();
    for (auto& error : TakeErrors()) ADD_FAILURE() << "reported: " << error;
  }
};
