#include "engine/core/Storage.h"
#include "game/defs/match/NetHashLoader.h"
#include "tests/support/TestBackend.h"

#include <gtest/gtest.h>

#include <sodium.h>

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <numeric>
#include <random>

using service::Lobby;
using service::Matchmaker;
using service::PlayerId;
using service::SearchParty;

// All waiting parties are seated in one batch, which skips many of them. The result must be the same as if each had
// polled individually.

namespace
{

constexpr PlayerId PLAYERS = 60;

std::mt19937 g_Secrets;

// Makes the random generator reproducible, so that two backends create the same lobbies, sides and tickets.
void DrawSameSecrets()
{
	static randombytes_implementation drawing = {.implementation_name = [] { return "the same each time"; },
	                                             .random = [] { return static_cast<std::uint32_t>(g_Secrets()); },
	                                             .stir = nullptr,
	                                             .uniform = nullptr,
	                                             .buf =
	                                                 [](void* outBytes, std::size_t inCount) {
		                                                 std::generate_n(static_cast<unsigned char*>(outBytes), inCount,
		                                                                 [] { return g_Secrets() & 0xFF; });
	                                                 },
	                                             .close = nullptr};
	randombytes_set_implementation(&drawing);
}

// A random sequence of matchmaking events with too few servers, reproducible by its number.
class RandomMatchmaking
{
public:
	RandomMatchmaking(const std::string& inFolder, unsigned inNumber, bool inDoesEachAsk)
	    : m_Backend(inFolder), m_Matches(m_Backend.Service().Matches), m_Chance(inNumber), m_DoesEachAsk(inDoesEachAsk)
	{
		g_Secrets.seed(inNumber);
	}

	void Step()
	{
		const int what = Draw(10);
		what < 5 ? Search() : what < 7 ? Register() : what < 9 ? Enter() : Leave();
		std::erase_if(m_Waiting,
		              [&](const SearchParty& inParty) { return !m_Matches.IsWaiting(inParty.Players.front()); });
	}

	// Describes which players are waiting, and which have a slot that they haven't taken yet.
	std::string Places()
	{
		std::string places;
		for (PlayerId player = 1; player <= PLAYERS; ++player)
		{
			const Matchmaker::Found found = m_Matches.Poll(player);
			places += std::to_string(player) + ": " +
			          (found.Place != nullptr ? found.Match->Id + " " + found.Place->Ticket
			                                  : std::to_string(m_Matches.IsWaiting(player))) +
			          "\n";
		}
		return places;
	}
	std::size_t Waiting() const { return m_Waiting.size(); }

private:
	int Draw(int inBelow) { return static_cast<int>(m_Chance() % static_cast<unsigned>(inBelow)); }

	std::string NetHash() { return Draw(3) > 0 ? NetHashLoader::LoadHashFromResource() : "old"; }

	bool HasPlace(PlayerId inPlayer)
	{
		return !m_Matches.IsWaiting(inPlayer) && m_Matches.Poll(inPlayer).Place != nullptr;
	}

	void Search()
	{
		std::vector<PlayerId> party(PLAYERS);
		std::iota(party.begin(), party.end(), 1);
		std::erase_if(party, [&](PlayerId inPlayer) { return m_Matches.IsWaiting(inPlayer) || HasPlace(inPlayer); });
		std::shuffle(party.begin(), party.end(), m_Chance);
		party.resize(std::min<std::size_t>(party.size(), static_cast<std::size_t>(1 + Draw(4))));
		if (!party.empty())
		{
			const char* mode = Draw(4) > 0 ? "EasyQuickMatch" : "Random";
			m_Waiting.push_back({party, "ostrane", Draw(6) > 0 ? "104" : "103", "EUWest", mode, "", NetHash()});
			m_Matches.Search(m_Waiting.back());
		}
	}
	void Enter()
	{
		if (const PlayerId player = 1 + Draw(PLAYERS); HasPlace(player))
		{
			Lobby& lobby = *m_Matches.Find(m_Matches.Poll(player).Match->Id);
			m_Matches.Redeem(lobby, *lobby.FindSeat(player));
		}
	}

	void Register()
	{
		Lobby lobby;
		lobby.Title = "ostrane";
		lobby.Build = Draw(6) > 0 ? "104" : "103";
		lobby.Region = "EUWest";
		lobby.NetHash = NetHash();
		lobby.Port = ++m_Servers;
		MakeRoom([&] { m_Matches.Register(lobby); });
	}
	void Leave()
	{
		if (const PlayerId player = 1 + Draw(PLAYERS); HasPlace(player))
		{
			MakeRoom([&] { m_Matches.Cancel(player); });
		}
	}
	void MakeRoom(const std::function<void()>& inMake)
	{
		m_Backend.Pass(21 * service::SECOND); // players who don't poll get no slot
		if (!m_DoesEachAsk)
		{
			for (const SearchParty& party : m_Waiting)
			{
				m_Matches.Poll(party.Players.front());
			}
			inMake();
			return;
		}
		inMake();
		for (const SearchParty& party : m_Waiting)
		{
			m_Matches.Search(party);
		}
	}

	TestBackend m_Backend;
	Matchmaker& m_Matches;
	std::mt19937 m_Chance;
	bool m_DoesEachAsk;
	std::vector<SearchParty> m_Waiting;
	int m_Servers = 0;
};

} // namespace

TEST(WaitingParties, BatchedSeatingMatchesIndividualPolling)
{
	DrawSameSecrets();
	std::size_t waiting = 0;
	for (unsigned number = 0; number < 15; ++number)
	{
		const std::string folder = engine::Storage::Folder() + "/" + std::to_string(number);
		std::vector<std::string> together;
		for (const bool doesEachAsk : {false, true})
		{
			RandomMatchmaking matchmaking(folder + (doesEachAsk ? "b" : "a"), number, doesEachAsk);
			for (std::size_t step = 0; step < 150; ++step)
			{
				matchmaking.Step();
				if (!doesEachAsk)
				{
					together.push_back(matchmaking.Places());
				}
				ASSERT_EQ(matchmaking.Places(), together[step]) << "matchmaking " << number << ", step " << step;
				waiting += matchmaking.Waiting();
			}
		}
	}
	EXPECT_GT(waiting, 3'000u) << "too few players had to wait";
}

TEST(WaitingParties, LaterPartyGetsTheRoomThatARejoiningOneLeaves)
{
	TestBackend backend;
	Matchmaker& matches = backend.Service().Matches;
	const auto search = [&](const std::vector<PlayerId>& inParty) {
		matches.Search({inParty, "ostrane", "104", "EUWest", "EasyQuickMatch"});
	};
	Lobby server;
	server.Title = "ostrane";
	server.Build = "104";
	server.Region = "EUWest";
	Lobby& lobby = *matches.Find(matches.Register(server).Id);
	for (PlayerId player = 1; player <= 6; ++player)
	{
		search({player});
	}
	std::map<char, std::vector<PlayerId>> sides;
	for (const service::Seat& seat : lobby.Seats)
	{
		sides[seat.Team].push_back(seat.Player);
	}
	ASSERT_EQ(sides['A'].size(), 3u);
	const std::vector<PlayerId> friends = {sides['A'][0], sides['A'][1]};
	for (const PlayerId player : friends) // they were inside, and keep their slots
	{
		matches.Redeem(lobby, *lobby.FindSeat(player));
		matches.Cancel(player);
	}
	search({11, 12, 13});
	search(friends);
	search({21, 22, 23});
	matches.Cancel(sides['B'][0]); // so that the two go to the other side
	EXPECT_TRUE(matches.IsWaiting(11));
	EXPECT_FALSE(matches.IsWaiting(friends[0]));
	EXPECT_FALSE(matches.IsWaiting(21));
}
