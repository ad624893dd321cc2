/*
 * Opens a player's stream and moves the calendar on until the stream ends with the session.
 */
#include <gtest/gtest.h>

#include "services/ServicesFixture.h"

namespace {
struct StreamSession : testing::Test, OnSteppedCalendar, ServicesFixture {};
}  // namespace

/// Streams last longer than the hour that a session's token is good for.
TEST_F(StreamSession, EndsTheStreamWithIt) {
  const Player ann = SignUp();
  const std::string place = "/db/push/" + ann.Uid + ".json" + ann.Auth();
  Client client(Address());
  ASSERT_EQ(client.Listen(place).Status, 200);
  EXPECT_EQ(client.Next()->Name, "put");

  Calendar::Skip(TimeSpan::FromSeconds(30));
  EXPECT_EQ(client.Next()->Name, "keep-alive");
  // With the half minute before, this makes 1:00:30 since the sign-up, so the token has run out
  // and the same place answers 401 to a new client.
  Calendar::Skip(TimeSpan::FromHours(1));
  EXPECT_EQ(client.Next()->Name, "auth_revoked");
  EXPECT_FALSE(client.Next(std::chrono::seconds(1)));
  EXPECT_EQ(Client(Address()).Listen(place).Status, 401);
}
