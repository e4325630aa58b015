// Monkey test: after any overlapping inputs, and even after dying in between, a player who pauses briefly can shoot,
// reload, jump, throw and walk as usual, as seen by their own client, the server and other clients.

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/title/TitleFields.h"
#include "game/backend/title/TitleRecords.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/player/control/PlayerController.h"
#include "tests/game/match/Tally.h"
#include "tests/game/match/WatchedBots.h"
#include "tests/support/FuzzIterations.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <sstream>
#include <string>
#include <vector>

using engine::KeyCode;
using engine::RandomSource;
using engine::Vector3;
using PlacedMatch::ALLEY;
using PlacedMatch::FindBody;
using WeaponDefs::WeaponID;

namespace
{

// Anna and Boris are about 9 m apart: 9 m along Z and 1.2 m to the side. The request "place" turns
// her to yaw 0, towards growing Z, and him to 180, so they face each other.
const Vector3 PLACE_OF_ANNA = ALLEY + Vector3(1.0f, 0.0f, -12.0f);
const Vector3 PLACE_OF_BORIS = ALLEY + Vector3(2.2f, 0.0f, -3.0f); // in her line of fire
const Vector3 SKY = ALLEY + Vector3(-3.0f, 4.0f, -6.0f);

// Settings of a match in which characters take no damage, except by request.
struct Match
{
	AbilityType Ability{};
	WeaponID Primary{};
	WeaponID Secondary{};
	WeaponID Throwable{};
	int Pictures = 0;  // frame rate of Anna's client
	double Loss = 0.0; // percentage of lost packets while she presses keys
	// Played one after the other. "G 0.07 0.20, dies 0 0.10" holds the key G for 0.07 s, and kills her 0.20 s after she
	// pressed it.
	std::vector<std::string> Episodes;
};

template <class E>
std::istream& ReadName(std::istream& inText, E& outValue)
{
	std::string name;
	inText >> name;
	// An unknown name fails the test but doesn't stop it; the match goes on with E{}.
	const std::optional<E> value = engine::EnumFromName<E>(name);
	EXPECT_TRUE(value.has_value()) << name;
	outValue = value.value_or(E{});
	return inText;
}

// Reads the format that PrintTo writes.
Match ReadMatch(const std::string& inText)
{
	Match match;
	std::istringstream text(inText);
	ReadName(text, match.Ability);
	ReadName(text, match.Primary);
	ReadName(text, match.Secondary);
	ReadName(text, match.Throwable);
	text >> match.Pictures >> match.Loss;
	text.ignore(); // the colon
	// std::ws drops the blank after each semicolon. The last episode needs no semicolon, and one
	// at the very end adds no empty episode.
	for (std::string episode; std::getline(text >> std::ws, episode, ';');)
	{
		match.Episodes.push_back(episode);
	}
	return match;
}

// GoogleTest finds this overload by its argument. LongMonkeyTest prints its random matches with
// it, and ReadMatch turns such a line back into a match, so the two must change together.
void PrintTo(const Match& inMatch, std::ostream* outText)
{
	*outText << engine::EnumName(inMatch.Ability) << ' ' << engine::EnumName(inMatch.Primary) << ' '
	         << engine::EnumName(inMatch.Secondary) << ' ' << engine::EnumName(inMatch.Throwable) << ' '
	         << inMatch.Pictures << ' ' << inMatch.Loss;
	for (std::size_t i = 0; i < inMatch.Episodes.size(); ++i)
	{
		*outText << (i == 0 ? ": " : "; ") << inMatch.Episodes[i];
	}
}

// --- On the server ---

bool HasHeavyForm(AbilityType inAbility)
{
	return inAbility == AbilityType::Bulldozer || inAbility == AbilityType::Gravebreaker;
}

// Switches off only the loss of health. Hits must still raise OnDamageReceived, because Boris is
// protected while his hits are counted.
void Protect(engine::SceneObject& outBody, bool inIsProtected)
{
	for (ObjectStatus* part : outBody.GetComponentsInChildren<ObjectStatus>(true))
	{
		part->m_RemoveHPSPWhenDamaged = !inIsProtected;
	}
}

void PutPlayer(const std::string& inName, const Vector3& inPlace, float inYaw)
{
	engine::SceneObject& body = *FindBody(inName);
	Protect(body, true);
	SpawningPolicy::SetStartingPositionAndRotation(*body.GetComponent<PlayerController>(), inYaw, inPlace);
}

// Runs in two processes: on the server through the request "fill", and in Anna's own through Fill.
// Otherwise the two could disagree about the rounds that ExpectToBeAsOthersSeeHer compares.
void FillMagazinesOfAnna()
{
	for (const WeaponController* weapon : FindBody("Anna")->GetComponentsInChildren<WeaponController>(true))
	{
		if (weapon->WeaponItem() != nullptr)
		{
			weapon->WeaponItem()->RefillAmmo();
			weapon->WeaponItem()->ReloadWeapon(0);
		}
	}
}

// Executes a request that Anna's process has written on the board.
void ExecuteRequest(const std::string& inRequest)
{
	if (inRequest == "kill")
	{
		engine::SceneObject& anna = *FindBody("Anna");
		// Without this, the damage would take no health and she would live on. She stays
		// vulnerable until the next "place".
		Protect(anna, false);
		anna.GetComponent<PlayerStatus>()->DoDamage(3000.0f, DestructionDefs::DamageType::Script, nullptr);
	}
	else if (inRequest == "place")
	{
		PutPlayer("Anna", PLACE_OF_ANNA, 0.0f);
		PutPlayer("Boris", PLACE_OF_BORIS, 180.0f);
	}
	else if (inRequest == "fill")
	{
		FillMagazinesOfAnna();
	}
}

void ServeImpatientPlayer(Board& outBoard, const Match& inMatch)
{
	const bool isHeavy = HasHeavyForm(inMatch.Ability);
	// Play lets more than 10 s pass between the last key and the checks (3.0 + 1.0 + 0.3 + 6.0),
	// so abilities of at most 6 s with a cooldown of 2 s are over by then. Raise these numbers
	// only together with its pauses.
	WritableAccount::Title.AbilityCustomData.Set(
	    std::string(engine::EnumName(inMatch.Ability)),
	    {.Duration = isHeavy ? 5 : 6, .Cooldown = 2, .Range = 2, .Damage = 14, .Amount = isHeavy ? 500 : 20});
	PlacedMatch::RunUntilPlaced(outBoard, 2, [&](ClassBuild& outBuild) {
		outBuild.AbilityType = inMatch.Ability;
		outBuild.PrimaryID = inMatch.Primary;
		outBuild.SecondaryID = inMatch.Secondary;
		outBuild.ThrowableID = inMatch.Throwable;
	});
	Tally tally(outBoard, "server");
	FindBody("Boris")->GetComponent<HumanStatus>()->OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { tally.Count("hits"); });
	outBoard.Write("placed", "");
	const auto serve = [&] {
		// Set anew in each frame, so the round can't run out, however many episodes there are.
		GameManager::Instance()->GameMode()->SetSecondsLeft(170);
		// A request made while she has no body stays on the board until she has one. Emptying the
		// order afterwards is the answer that Request waits for.
		if (FindBody("Anna") != nullptr)
		{
			ExecuteRequest(outBoard.Read("order"));
			outBoard.Write("order", "");
		}
		tally.LookAfterFrame();
		return outBoard.Has("done");
	};
	EXPECT_TRUE(RunFramesUntil(serve, 1e6));
}

// --- Anna ---

constexpr std::array WITNESSES{"Anna", "server", "Boris"};

// An action that she performs afterwards, and the event that all peers must notice each time.
struct ActionCheck
{
	// The second half of a name on the board, after the witness: "shots" is read as "Anna shots",
	// "server shots" and "Boris shots".
	const char* Noticed;
	KeyCode Key;
	double Seconds; // until she is ready for the next one
	int Times;
	KeyCode Hand = KeyCode::None; // selects the weapon first
};
// Short enough for a single shot: some guns hold two rounds and fire the second one within 0.07 s.
constexpr double TAP = 0.03;
// The order matters. The first shot comes before any change of guns, which might hide that the
// episode has left her stuck. It also takes a round from a magazine that Rest has filled, which
// leaves something to reload. The throw comes last because it leaves her looking at the sky, where
// shots would miss Boris.
constexpr ActionCheck ACTION_CHECKS[] = {{"shots", KeyCode::MouseLeft, 1.3, 1}, // with whatever she holds
                                         {"reloads", KeyCode::R, 5.0, 1},
                                         {"shots", KeyCode::MouseLeft, 1.3, 2, KeyCode::Digit2},
                                         {"shots", KeyCode::MouseLeft, 1.3, 2, KeyCode::Digit1},
                                         {"jumps", KeyCode::Space, 1.3, 1},
                                         {"throws", KeyCode::G, 4.0, 1}};

// Anna's side of the test: Play presses the keys of an episode, lets everything settle and then
// checks what she can do. After BeReady's first wait, all waiting must go through RunUntil, since
// it releases held keys on time, keeps her looking at m_View and feeds the tally.
class MonkeyPlayer
{
public:
	MonkeyPlayer(Board& outBoard, const std::string& inPort)
	    : m_Board(outBoard), m_Client(PlacedMatch::Join(outBoard, "Anna", inPort)), m_Tally(outBoard, "Anna")
	{
	}

	void BeReady()
	{
		const auto isReady = [&] { return m_Board.Has("placed") && m_Client.Body() != nullptr; };
		ASSERT_TRUE(RunFramesUntil(isReady, 60.0));
		m_Tally.Listen();
		Run(4.0);
	}

	void Play(const std::string& inEpisode)
	{
		const testing::ScopedTrace trace(__FILE__, __LINE__, "She has pressed " + inEpisode);
		Rest();
		// Switches on the relay's loss of packets, if there is a relay. It ends when all keys are
		// up, so the checks run on a line that still delays packets but loses none.
		m_Board.Write("presses", 1.0);
		std::istringstream text(inEpisode);
		std::string what;
		// "G 0.07 0.2, dies 0 0.1" presses G and runs for 0.2 s, in which G goes up after 0.07 s;
		// ignore() eats the comma, "dies" orders her death, and 0.1 s pass. Where the pause is
		// shorter than the hold, as in "MouseLeft 0.5 0.1", the next key goes down while this one
		// is still held.
		for (double held = 0.0, next = 0.0; text >> what >> held >> next; text.ignore()) // the comma
		{
			Press(what, held);
			Run(next);
		}
		// The last key may be held for longer than the pause after it, and would still be down
		// when the checks begin.
		while (!m_Held.empty())
		{
			Run(0.1);
		}
		m_Client.Stop();
		m_Board.Write("presses", 0.0);
		Run(3.0);
		// The pause before this lets an ordered death arrive. Without it, she could still count as
		// alive here and die during the checks.
		ASSERT_TRUE(RunUntil([&] { return m_Client.Body() != nullptr && !IsDead(); }, 30.0)) << "she must respawn";
		// She may have walked off or respawned elsewhere, and the checks measure from
		// PLACE_OF_ANNA.
		Rest();
		Run(6.0); // abilities have ended, too
		ExpectToBeAsOthersSeeHer();
		for (const ActionCheck& check : ACTION_CHECKS)
		{
			ExpectToAct(check);
		}
		ExpectToWalk();
	}

private:
	void Run(double inSeconds)
	{
		RunUntil([] { return false; }, inSeconds);
	}

	// Does its work before it asks the condition, so keys, view and counts are up to date even in
	// the last frame.
	template <class Condition>
	bool RunUntil(Condition inCondition, double inSeconds)
	{
		const auto live = [&] {
			m_Client.LookAt(m_View);
			// A key goes up in the first frame at or after its time. TAP is 0.03 s: at 30 pictures
			// a second, where a frame takes 0.033 s, it is over by the next frame; at 107 it takes
			// about four.
			std::erase_if(m_Held, [&](const auto& inEach) {
				const bool isOver = engine::Time::Now() >= inEach.second;
				m_Client.Set(inEach.first, !isOver);
				return isOver;
			});
			m_Tally.LookAfterFrame();
			return inCondition();
		};
		return RunFramesUntil(live, inSeconds);
	}

	void Press(const std::string& inWhat, double inSeconds)
	{
		if (inWhat == "dies")
		{
			// Unlike Request, this doesn't wait for the server, so the timing of the episode stays
			// as written.
			m_Board.Write("order", "kill");
		}
		else if (inWhat == "walks")
		{
			// The held time has no effect on "walks" and "turns": the walk lasts until Stop, and
			// the view until the next Rest.
			m_Client.GoTo(PLACE_OF_ANNA + Vector3(2.0f, 0.0f, -2.0f));
		}
		else if (inWhat == "turns")
		{
			m_View = SKY;
		}
		else
		{
			const KeyCode key = engine::KeyCodeFromName(inWhat);
			EXPECT_NE(key, KeyCode::None) << inWhat;
			Hold(key, inSeconds);
		}
	}

	void Hold(KeyCode inKey, double inSeconds)
	{
		// Pressing a key that is still down replaces its release time, even with an earlier one.
		m_Held[inKey] = engine::Time::Now() + inSeconds;
		m_Client.Hold(inKey);
	}

	// Her client and the server may learn of a death or a respawn at different moments, so she
	// counts as alive only when both agree.
	bool IsDead() const { return m_Board.ReadNumber("Anna dead") > 0.0 || m_Board.ReadNumber("server dead") > 0.0; }

	// The board holds one order at a time. A second one written before the server has emptied it
	// would replace the first, hence the wait.
	void Request(const std::string& inWhat)
	{
		m_Board.Write("order", inWhat);
		EXPECT_TRUE(RunUntil([&] { return m_Board.Read("order").empty(); }, 5.0));
	}

	void Fill()
	{
		FillMagazinesOfAnna();
		Request("fill");
		Run(0.3);
	}

	// Puts her where she began, with full magazines and Boris in front of her.
	void Rest()
	{
		m_View = PLACE_OF_BORIS + Vector3(0.0f, 1.2f, 0.0f);
		// If she were still walking, she would leave the spot as soon as she was put there.
		m_Client.Stop();
		Request("place");
		Run(1.0);
		Fill();
	}

	double Read(const std::string& inWitness, const std::string& inWhat) const
	{
		return m_Board.ReadNumber(inWitness + " " + inWhat);
	}

	WeaponID WeaponInHand() const { return static_cast<WeaponID>(Read("Anna", "weapon")); }

	// IDs and yes-or-no values differ by at least 1, so for them a tolerance of 0.001 demands
	// equality. Rounds are compared with the server alone.
	void ExpectToBeAsOthersSeeHer() const
	{
		for (const char* what : {"weapon", "dead", "aims", "runs", "health"})
		{
			for (const char* witness : {"server", "Boris"})
			{
				EXPECT_NEAR(Read(witness, what), Read("Anna", what), 1e-3) << what << " for the " << witness;
			}
		}
		EXPECT_EQ(Read("Anna", "rounds"), Read("server", "rounds"));
		ExpectToBeWhereOthersSeeHer();
	}

	void ExpectToBeWhereOthersSeeHer() const
	{
		for (const char* witness : {"server", "Boris"})
		{
			EXPECT_NEAR(Read(witness, "x"), Read("Anna", "x"), 0.3) << witness;
			EXPECT_NEAR(Read(witness, "z"), Read("Anna", "z"), 0.3) << witness;
		}
	}

	void ExpectToAct(const ActionCheck& inCheck)
	{
		if (inCheck.Hand != KeyCode::None)
		{
			Hold(inCheck.Hand, 0.1);
			Run(2.0);
			// Digit2 must bring up a weapon of the small slot, and Digit1 one of another slot.
			const bool isPistol = WeaponDefs::GetWeaponSlot(WeaponInHand()) == WeaponDefs::WeaponSlot::Small;
			EXPECT_EQ(isPistol, inCheck.Hand == KeyCode::Digit2) << "she changes guns";
		}
		if (inCheck.Key == KeyCode::G)
		{
			m_View = SKY;
			Run(0.4);
		}
		const std::string weapon = std::string(engine::EnumName(WeaponInHand()));
		// The counts run on through the match, so only their growth during this check says
		// anything.
		const std::vector<double> before = Count(inCheck);
		for (int i = 0; i < inCheck.Times; ++i)
		{
			Hold(inCheck.Key, TAP);
			Run(inCheck.Seconds);
		}
		std::string seen;
		std::string wanted;
		const std::vector<double> after = Count(inCheck);
		// Two shots with 8 pellets each can give 16 hits; min(16, 2) makes that the 2 that is
		// wanted. Only the fourth number, the hits, is capped like this. A shot that a witness
		// counts twice still shows up as 3 instead of 2.
		for (std::size_t i = 0; i < after.size(); ++i)
		{
			// Each pellet of a shotgun is a hit of its own.
			const double most = i < WITNESSES.size() ? 1e6 : inCheck.Times;
			seen += " " + std::to_string(std::lround(std::min(after[i] - before[i], most)));
			wanted += " " + std::to_string(inCheck.Times);
		}
		EXPECT_EQ(seen, wanted) << inCheck.Noticed << " with " << weapon
		                        << " for Anna, the server and Boris, and how many hit him";
	}

	std::vector<double> Count(const ActionCheck& inCheck) const
	{
		std::vector<double> counts;
		for (const char* witness : WITNESSES)
		{
			counts.push_back(Read(witness, inCheck.Noticed));
		}
		// Comes after the three witnesses, at the index that ExpectToAct caps. A shot can be
		// noticed by everyone and still miss.
		if (inCheck.Key == KeyCode::MouseLeft)
		{
			counts.push_back(Read("server", "hits"));
		}
		return counts;
	}

	// The goal is 4 m ahead of her and 5 m short of Boris. To be within 0.5 m of it after 2.5 s,
	// she must make at least 1.4 m/s. She looks 10 m beyond it, so her view doesn't swing round on
	// arrival.
	void ExpectToWalk()
	{
		const Vector3 goal = PLACE_OF_ANNA + Vector3(0.0f, 0.0f, 4.0f);
		m_View = goal + Vector3(0.0f, 1.5f, 10.0f);
		m_Client.GoTo(goal);
		Run(2.5);
		EXPECT_NEAR(Read("Anna", "z"), goal.Z, 0.5) << "she walks";
		ExpectToBeWhereOthersSeeHer();
	}

	Board& m_Board;
	ScriptedClient& m_Client;
	Tally m_Tally;
	Vector3 m_View;
	std::map<KeyCode, double> m_Held; // keys and when to release them
};

void PlayMatch(const Match& inMatch)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [&](Board& outBoard) { ServeImpatientPlayer(outBoard, inMatch); });
	// Without loss there is no relay, and she joins through "port" instead. The choice of name for
	// MonkeyPlayer below must follow the same condition.
	if (inMatch.Loss > 0.0)
	{
		processes.AddHelper("relay", [&](Board& outBoard) {
			// The seed is fixed, so a replayed match draws the same numbers. With a loss of 5, a
			// draw from 0 to 100 falls below it about once in 20 times.
			RandomSource random(1);
			const auto isLost = [&] {
				return outBoard.ReadNumber("presses") > 0.0 && random.Range(0.0f, 100.0f) < inMatch.Loss;
			};
			LossyRelay{.Delay = 0.05, .Jitter = 0.02, .IsCut = isLost}.Run(outBoard);
		});
	}
	processes.Add("Boris", [](Board& board) { StandBy(board, ALLEY - Vector3(0.0f, 0.0f, 20.0f)); });
	processes.Add("Anna", [&](Board& outBoard) {
		SetFrameRate(inMatch.Pictures);
		MonkeyPlayer anna(outBoard, inMatch.Loss > 0.0 ? "relay" : "port");
		anna.BeReady();
		for (const std::string& episode : inMatch.Episodes)
		{
			anna.Play(episode);
		}
		// Ends the server's loop, which would otherwise go on until the time limit.
		outBoard.Write("done", "");
	});
	processes.Run(3600.0);
}

// --- At random ---

template <class T>
const T& Any(RandomSource& outRandom, const std::vector<T>& inAll)
{
	// The upper bound of an integer Range is excluded, which keeps the index inside the list. The
	// list must not be empty.
	return inAll[static_cast<std::size_t>(outRandom.Range(0, static_cast<int>(inAll.size())))];
}

std::string MakeEpisode(RandomSource& outRandom)
{
	// Actions that take longer are listed more often.
	static const std::vector<std::string> KEYS{
	    "F",      "F",      "F",      "G", "G", "G", "R", "R",     "MouseLeft", "MouseLeft", "MouseRight",
	    "Digit1", "Digit2", "Digit4", "Q", "E", "Z", "V", "Space", "LeftShift", "walks",     "turns"};
	std::ostringstream text;
	text << std::fixed;
	text.precision(2);
	const int count = outRandom.Range(2, 8);
	// With 4 actions, this is 0 to 7: 0 to 3 kill her after that action, while 4 to 7 match no
	// index and spare her.
	const int death = outRandom.Range(0, 2 * count); // in every other episode
	for (int i = 0; i < count; ++i)
	{
		// A hold of 1.2 s followed by a pause of 0.03 s can leave the key down through several
		// later actions; this is how inputs overlap.
		const float held = outRandom.Range(0, 10) < 6 ? 0.07f : outRandom.Range(0.1f, 1.2f);
		const float next = outRandom.Range(0, 10) < 7 ? outRandom.Range(0.03f, 0.5f) : outRandom.Range(0.5f, 2.0f);
		text << (i == 0 ? "" : ", ") << Any(outRandom, KEYS) << ' ' << held << ' ' << next;
		if (i == death)
		{
			text << ", dies 0 " << outRandom.Range(0.03f, 0.5f);
		}
	}
	return text.str();
}

// A seed gives the same match only as long as the number and order of the draws stay the same.
// Matches that were printed can be replayed even after such a change, since the text holds the
// result.
Match MakeMatch(std::uint64_t inSeed)
{
	using WeaponDefs::GetAllWeaponsBySlot;
	using WeaponDefs::WeaponSlot;
	constexpr int EPISODES = 8;
	static const std::vector ABILITIES{AbilityType::Heal,     AbilityType::Bulldozer, AbilityType::SentryGun,
	                                   AbilityType::TripMine, AbilityType::HealSelf,  AbilityType::Gravebreaker,
	                                   AbilityType::AmmoDrop, AbilityType::Jammer};
	std::vector<WeaponID> rifles = GetAllWeaponsBySlot(WeaponSlot::Big);
	std::erase_if(rifles, WeaponDefs::IsHeavyUnitsWeapon);
	RandomSource random(inSeed);
	Match match;
	match.Ability = Any(random, ABILITIES);
	match.Primary = Any(random, rifles);
	// Any returns a reference into its list. The list may be a temporary, so the value must be
	// copied within the same statement.
	match.Secondary = Any(random, GetAllWeaponsBySlot(WeaponSlot::Small));
	match.Throwable = Any(random, GetAllWeaponsBySlot(WeaponSlot::Explosive));
	match.Pictures = Any(random, std::vector{30, 60, 107});
	match.Loss = Any(random, std::vector{0, 0, 5});
	for (int i = 0; i < EPISODES; ++i)
	{
		match.Episodes.push_back(MakeEpisode(random));
	}
	return match;
}

} // namespace

struct KnownCase
{
	const char* Name;
	const char* Match;
};

// PrintToStringParamName builds the name of the test from this, so Name must consist of characters
// that GoogleTest allows there, such as letters and digits.
void PrintTo(const KnownCase& inCase, std::ostream* outText)
{
	*outText << inCase.Name;
}

class MonkeyTest : public testing::TestWithParam<KnownCase>
{
};

TEST_P(MonkeyTest, PlayerCanActNormallyAfterOverlappingInputs)
{
	PlayMatch(ReadMatch(GetParam().Match));
}

// In "OverlappingActions", the keys go down at 0, 0.1, 0.4, 0.55, 0.95 and 1.05 s. The mouse
// button is held until 0.5 s, so R and F are pressed while it is still down.
INSTANTIATE_TEST_SUITE_P(
    Known, MonkeyTest,
    testing::Values(
        KnownCase{"DeathBeforeAThrow", "Jammer M16 Glock FragGrenade 30 0: G 0.07 0.2, dies 0 0.1"},
        KnownCase{"DeathAsAHeavyUnitBegins", "Bulldozer AK5 Beretta ThrowingKnife 30 0: F 0.07 0.03, dies 0 0.1"},
        KnownCase{"OverlappingActions", "AmmoDrop SPAS12 Emblem38 FlashGrenade 60 0: MouseLeft 0.5 0.1, "
                                        "R 0.07 0.3, F 0.07 0.15, Digit2 0.07 0.4, G 0.07 0.1, Space 0.07 0.3"}),
    testing::PrintToStringParamName());

// Takes hours. Started by tools/monkey-test, which may name the match to play.
TEST(LongMonkeyTest, PlayerCanActNormallyAfterRandomInputs)
{
	static const std::string BOTS = "bots ";
	// Unset skips the test, an empty value plays random matches, and other text names a single
	// match or, after "bots ", a seed for WatchBots.
	const char* match = std::getenv("HEIST_MONKEY_TEST");
	if (match == nullptr)
	{
		GTEST_SKIP() << "Only with HEIST_MONKEY_TEST";
	}
	const std::string wanted = match;
	// Has to come before ReadMatch, which would take "bots" for the name of an ability.
	if (wanted.starts_with(BOTS))
	{
		WatchBots(std::stoull(wanted.substr(BOTS.size())), 120.0);
		return;
	}
	if (!wanted.empty())
	{
		PlayMatch(ReadMatch(wanted));
		return;
	}
	for (FuzzIterations iterations; iterations.Next();)
	{
		const Match made = MakeMatch(iterations.Seed());
		// Both printed lines are in the form that HEIST_MONKEY_TEST accepts, so a failure can be
		// repeated alone: "bots 17" calls WatchBots with the seed 17.
		std::printf("%s\n", testing::PrintToString(made).c_str());
		PlayMatch(made);
		std::printf("%s%llu\n", BOTS.c_str(), static_cast<unsigned long long>(iterations.Seed()));
		WatchBots(iterations.Seed(), 120.0);
	}
}
