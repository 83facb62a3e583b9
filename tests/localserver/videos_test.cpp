/*
 * Tests that a video ticket shortens the construction it was requested for, works once, and is
 * limited in number per day. The fixture requests tickets and redeems them, and the test follows
 * the saved completion date to see which of them counted.
 */
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

class LocalServerVideos : public LocalServerGame {
protected:
    Value RequestTicket(int landId) {
        return Post("rewarded_video/request_ticket_for_target/",
                    {{"reward_type", 1}, {"target_type", 1}, {"target_key", landId}, {"timestamp", 0}});
    }

    int64_t CompletionDate() { return server.Saved("constructions.1.completion_date").As<int64_t>(); }

    // Redeems for land 1 whatever the ticket was requested for, so a ticket for land 2 must be
    // refused. The completion date is read afresh, because each success moves it.
    Value Redeem(const Value& ticket) {
        return Post(
            "city/speedup_building_construction_rewarded_video/",
            {{"ticket_id", ticket.Get("ticket_id")}, {"land_id", 1}, {"expected_completion_date", CompletionDate()}});
    }
};

TEST_F(LocalServerVideos, ATicketSpeedsUpItsOwnTimerOnceAndADayHasFive) {
    Post("city/start_building_construction/", {{"land_id", 1}, {"building_id", 1}, {"building_level", 2}});
    server.ChangePlayer(R"({"constructions": {"1": {"completion_date": 2000000000}}})");
    const int64_t end = CompletionDate();

    const Value ticket = RequestTicket(1);
    EXPECT_THAT(Redeem(RequestTicket(2)).ToString(), HasSubstr("already got the reward"));
    Redeem(ticket);
    // The ticket takes off 30 seconds: 2000000000 becomes 1999999970. The refused one for land 2
    // has changed nothing.
    EXPECT_EQ(CompletionDate(), end - 30);
    EXPECT_THAT(Redeem(ticket).ToString(), HasSubstr("already got the reward"));
    EXPECT_EQ(CompletionDate(), end - 30);

    // One ticket has been redeemed already, so these four make five, and the next request is
    // refused.
    for (int i = 0; i < 4; ++i)
        Redeem(RequestTicket(1));
    EXPECT_THAT(RequestTicket(1).ToString(), HasSubstr("watch more videos"));
    const Value login = Post("auth/resume_connection/", {{"client_secret", server.ClientSecret()}});
    EXPECT_EQ(login.Get("rewarded_video_watches").Get("1").AsList().Count(), 6) << "which end the offer of more";
    Wait(601);
    EXPECT_FALSE(RequestTicket(1).Get("ticket_id").IsNull());
}

} // namespace
} // namespace LocalServer
