#include "game/core/messages/Messenger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::ThrowsMessage;

namespace
{

std::vector<std::string> g_Calls;

void NoteFirst()
{
	g_Calls.push_back("first");
}
void NoteSecond()
{
	g_Calls.push_back("second");
}
void RemoveSecondAndAddFirst()
{
	g_Calls.push_back("changer");
	Messenger<>::RemoveListener(Messages::LoginSuccess, &NoteSecond);
	Messenger<>::AddListener(Messages::LoginSuccess, &NoteFirst);
}

} // namespace

TEST(Messenger, ListenerChangesTakeEffectWithTheNextBroadcast)
{
	Messenger<>::AddListener(Messages::LoginSuccess, &RemoveSecondAndAddFirst);
	Messenger<>::AddListener(Messages::LoginSuccess, &NoteSecond);
	Messenger<>::Broadcast(Messages::LoginSuccess);
	EXPECT_THAT(g_Calls, ElementsAre("changer", "second"));
	g_Calls.clear();
	Messenger<>::Broadcast(Messages::LoginSuccess);
	EXPECT_THAT(g_Calls, ElementsAre("changer", "first"));
}

TEST(Messenger, BroadcastWithoutListenersThrowsOnlyIfRequired)
{
	const auto require = [] { Messenger<>::Broadcast(Messages::SettingsClose, MessengerMode::REQUIRE_LISTENER); };
	const auto fails = ThrowsMessage<MessengerInternal::BroadcastException>(
	    "Broadcasting message SettingsClose but no listener found.");
	EXPECT_NO_THROW(Messenger<>::Broadcast(Messages::SettingsClose));
	EXPECT_THAT(require, fails);
	// A listener that is registered twice must be removed twice.
	Messenger<>::AddListener(Messages::SettingsClose, &NoteFirst);
	Messenger<>::AddListener(Messages::SettingsClose, &NoteFirst);
	Messenger<>::RemoveListener(Messages::SettingsClose, &NoteSecond);
	Messenger<>::RemoveListener(Messages::SettingsClose, &NoteFirst);
	require();
	EXPECT_THAT(g_Calls, ElementsAre("first"));
	Messenger<>::RemoveListener(Messages::SettingsClose, &NoteFirst);
	EXPECT_THAT(require, fails);
}

TEST(Messenger, MismatchedArgumentsAreRefused)
{
	Messenger<>::AddListener(Messages::Cash, &NoteFirst);
	EXPECT_THAT([] { Messenger<int>::AddListener(Messages::Cash, [](int) {}); },
	            ThrowsMessage<MessengerInternal::ListenerException>(
	                HasSubstr("inconsistent signature for event type Cash. Current listeners have type void ()")));
	EXPECT_THAT([] { Messenger<int>::Broadcast(Messages::Cash, 5); },
	            ThrowsMessage<MessengerInternal::BroadcastException>(
	                "Broadcasting message Cash but listeners have a different signature than the broadcaster."));
	EXPECT_TRUE(g_Calls.empty());
	Messenger<>::Broadcast(Messages::Cash);
	EXPECT_THAT(g_Calls, ElementsAre("first"));
}

TEST(Messenger, ListenerErrorEndsTheBroadcast)
{
	Messenger<int>::AddListener(Messages::SetSafeReward, [](int) { throw std::runtime_error("no such safe"); });
	Messenger<int>::AddListener(Messages::SetSafeReward, [](int) { NoteFirst(); });
	EXPECT_THROW(Messenger<int>::Broadcast(Messages::SetSafeReward, 3), std::runtime_error);
	EXPECT_TRUE(g_Calls.empty());
}

TEST(Messenger, ReturnValuesAreDeliveredOneByOne)
{
	for (const int factor : {2, 3})
	{
		Messenger<int, int>::AddListener<int>(Messages::Gold, [factor](int inA, int inB) {
			g_Calls.push_back("asked");
			return factor * (inA + inB);
		});
	}
	const engine::Callback<void(int)> note = [](int inAnswer) { g_Calls.push_back(std::to_string(inAnswer)); };
	Messenger<int, int>::Broadcast(Messages::Gold, 1, 4, note);
	EXPECT_THAT(g_Calls, ElementsAre("asked", "10", "asked", "15"));
}
