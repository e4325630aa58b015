#include "tests/game/match/DiaryRules.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <iterator>
#include <map>
#include <set>
#include <sstream>
#include <utility>

namespace
{

struct Entry
{
	explicit Entry(const std::string& inLine)
	{
		std::istringstream line(inLine);
		std::string diary;
		line >> diary >> State >> Seconds >> Verb;
		std::getline(line >> std::ws, What);
	}

	std::string State; // state of the match
	int Seconds = 0;   // left on the match clock
	std::string Verb;
	std::string What;
};
using Diary = std::vector<Entry>;
using Faults = std::vector<std::string>;

constexpr const char* ROUNDS[] = {"RoundOne", "RoundTwo"};

std::string Describe(const Entry& inEntry)
{
	return inEntry.State + " " + std::to_string(inEntry.Seconds) + " " + inEntry.Verb + " " + inEntry.What;
}

Diary Select(const Diary& inDiary, const std::string& inState, const std::string& inVerb, const std::string& inWhat)
{
	Diary found;
	std::copy_if(inDiary.begin(), inDiary.end(), std::back_inserter(found), [&](const Entry& inEntry) {
		return (inState.empty() || inEntry.State == inState) && inEntry.Verb == inVerb &&
		       inEntry.What.find(inWhat) != std::string::npos;
	});
	return found;
}

// All texts that the label has shown, in order.
std::vector<std::string> Read(const Diary& inDiary, const std::string& inLabel)
{
	std::vector<std::string> texts;
	for (const Entry& entry : Select(inDiary, "", "reads", inLabel + ": "))
	{
		texts.push_back(entry.What.substr(inLabel.size() + 2));
	}
	return texts;
}

// A round in which all safes were opened ends early.
bool HasReachedLastHalfMinute(const Diary& inDiary, const std::string& inRound)
{
	return std::any_of(inDiary.begin(), inDiary.end(), [&](const Entry& inEntry) {
		return inEntry.State == inRound && inEntry.Seconds > 0 && inEntry.Seconds < 30;
	});
}

// --- The rules ---

Faults LastMinuteIsAnnouncedOncePerRound(const Diary& inDiary)
{
	Faults faults;
	for (const char* round : ROUNDS)
	{
		const Diary calls = Select(inDiary, round, "says", "OneMinLeft");
		if (calls.empty() && !HasReachedLastHalfMinute(inDiary, round))
		{
			continue;
		}
		if (calls.size() != 1 || calls[0].Seconds > 60 || calls[0].Seconds < 57)
		{
			faults.push_back(std::string(round) + ": " + std::to_string(calls.size()) + " calls" +
			                 (calls.empty() ? "" : ", the first at " + std::to_string(calls[0].Seconds)));
		}
	}
	return faults;
}

Faults OpeningLineIsNotCutOff(const Diary& inDiary)
{
	Faults faults;
	for (const char* round : ROUNDS)
	{
		const Diary words = Select(inDiary, round, "says", "");
		const auto call = std::find_if(words.begin(), words.end(), [](const Entry& inEntry) {
			return inEntry.What.find("StartGame") != std::string::npos;
		});
		if (call == words.end())
		{
			faults.push_back(std::string(round) + " begins in silence");
		}
		else if (call + 1 != words.end() && (call + 1)->Seconds >= call->Seconds)
		{
			faults.push_back(Describe(*(call + 1)) + " cuts it off");
		}
	}
	return faults;
}

Faults RespawnLinesAreOnlySaidInRounds(const Diary& inDiary)
{
	Faults faults;
	for (const Entry& entry : Select(inDiary, "", "says", "/Respawn_"))
	{
		if (entry.State != ROUNDS[0] && entry.State != ROUNDS[1])
		{
			faults.push_back(Describe(entry));
		}
	}
	return faults;
}

Faults HurryUpIsShownOnceInTheLastHalfMinute(const Diary& inDiary)
{
	Faults faults;
	for (const Entry& entry : Select(inDiary, "", "shows", "HUDHurryUp"))
	{
		if (entry.Seconds > 30 || entry.Seconds < 27)
		{
			faults.push_back(Describe(entry));
		}
	}
	if (Select(inDiary, "", "shows", "HUDHurryUp").size() > 2)
	{
		faults.emplace_back("more than once in a round");
	}
	return faults;
}

Faults RoundsAreSeenInFirstPerson(const Diary& inDiary)
{
	Faults faults;
	for (const Entry& entry : Select(inDiary, "", "looks", ""))
	{
		const bool isRound = entry.State == ROUNDS[0] || entry.State == ROUNDS[1];
		if (entry.What.find("above") != std::string::npos || (isRound && entry.What != "in first person"))
		{
			faults.push_back(Describe(entry));
		}
	}
	return faults;
}

Faults CountdownPrecedesEachRound(const Diary& inDiary)
{
	std::string digits;
	for (const std::string& text : Read(inDiary, "countdown"))
	{
		digits += text;
	}
	return digits == "5432154321" ? Faults() : Faults{digits};
}

Faults ClockShowsTheMatchTime(const Diary& inDiary)
{
	Faults faults;
	for (const char* round : ROUNDS)
	{
		for (const Entry& entry : Select(inDiary, round, "reads", "clock: "))
		{
			int minutes = 0;
			int seconds = 0;
			if (std::sscanf(entry.What.c_str(), "clock: %d:%d", &minutes, &seconds) == 2 &&
			    minutes * 60 + seconds != entry.Seconds)
			{
				faults.push_back(Describe(entry));
			}
		}
	}
	return faults;
}

Faults NoInternalTextIsShown(const Diary& inDiary)
{
	Faults faults;
	for (const Entry& entry : Select(inDiary, "", "reads", ""))
	{
		for (const char* word : {"unknown client", "null brain", "Error", "_", "{0}", "YOURSELF"})
		{
			if (entry.What.find(word) != std::string::npos)
			{
				faults.push_back(Describe(entry));
			}
		}
	}
	return faults;
}

// The HUD of a round and the screens between the rounds never overlap, except in the first second of a state.
Faults ScreensDoNotOverlap(const Diary& inDiary)
{
	const std::set<std::string> ofRounds = {"HUD",          "HUDObjective", "HUDHurryUp", "Respawn",  "LowHealth",
	                                        "Notification", "Log",          "Jammer",     "ExtraAmmo"};
	const std::set<std::string> between = {"SelectCharacter",    "SelectCharacter2", "MapBackground",  "Background",
	                                       "RoundEndPose",       "FirstRoundEnd",    "SecondRoundEnd", "FinalResult",
	                                       "MostValuablePlayer", "EndScreen"};
	Faults faults;
	std::set<std::string> shown;
	std::string state;
	int begin = 0;
	for (const Entry& entry : inDiary)
	{
		if (entry.Verb == "hears" || entry.Verb == "heard" || entry.Verb == "loses" || entry.Verb == "drill")
		{
			continue; // may be logged while the screens still change
		}
		if (entry.State != state)
		{
			state = entry.State;
			begin = entry.Seconds;
		}
		const bool isRound = state == ROUNDS[0] || state == ROUNDS[1];
		for (const std::string& name : entry.Seconds < begin - 1 && state != "Lobby" ? shown : std::set<std::string>())
		{
			if ((isRound ? between : ofRounds).contains(name))
			{
				faults.push_back(name + " at " + Describe(entry));
			}
		}
		if (entry.Verb == "shows")
		{
			shown.insert(entry.What);
		}
		else if (entry.Verb == "hides")
		{
			shown.erase(entry.What);
		}
	}
	return faults;
}

Faults ResultScreensAppearInOrder(const Diary& inDiary)
{
	std::string order;
	for (const Entry& entry : Select(inDiary, "", "shows", ""))
	{
		for (const char* name :
		     {"RoundEndPose", "FirstRoundEnd", "SecondRoundEnd", "FinalResult", "MostValuablePlayer", "EndScreen"})
		{
			order += entry.What == name ? std::string(name) + " " : "";
		}
	}
	const std::string right = "RoundEndPose FirstRoundEnd RoundEndPose SecondRoundEnd FinalResult MostValuablePlayer "
	                          "EndScreen ";
	return order == right ? Faults() : Faults{order};
}

// There is no music until the last minute of a round, when heisters and police each have their own track.
Faults MusicPlaysOnlyInTheLastMinute(const Diary& inDiary)
{
	Faults faults;
	const std::string first = Read(inDiary, "side").empty() ? "" : Read(inDiary, "side").front();
	for (const char* round : ROUNDS)
	{
		const bool isHeister = (first == "Heisters") == (round == std::string(ROUNDS[0]));
		const Diary changes = Select(inDiary, round, "plays", "");
		if (changes.empty() && !HasReachedLastHalfMinute(inDiary, round))
		{
			continue;
		}
		if (changes.size() != 1 || changes[0].Seconds > 60 || changes[0].What != (isHeister ? "BattleHigh" : "Ambient"))
		{
			faults.push_back(std::string(round) + (changes.empty() ? " is silent" : ": " + Describe(changes[0])));
		}
	}
	return faults;
}

// --- Sounds ---

// The diary describes a sound as "M16_shot, Played, at pitch 1.00" when it begins, and as "M16_shot" or "M16_shot after
// 0.11 s, 0.72 s too early, Stopped" when it ends.
bool IsOf(const Entry& inEntry, const char* inVerb, const std::string& inSound)
{
	return inEntry.Verb == inVerb &&
	       inEntry.What.substr(0, inEntry.What.find_first_of(", ")).find(inSound) != std::string::npos;
}

bool Tells(const Entry& inEntry, const char* inWord)
{
	return inEntry.What.find(inWord) != std::string::npos;
}

// Returns the sounds of that name that were cut off while the player was alive and held the object, unless a sound of
// inCovers began in the same second.
Faults BrokenOff(const Diary& inDiary, const std::string& inSound, const std::vector<std::string>& inCovers)
{
	Faults faults;
	for (auto entry = inDiary.begin(); entry != inDiary.end(); ++entry)
	{
		if (!IsOf(*entry, "loses", inSound) || Tells(*entry, "dead") || Tells(*entry, "SwitchedOff"))
		{
			continue;
		}
		const auto next =
		    std::find_if(entry, inDiary.end(), [](const Entry& inEntry) { return inEntry.Verb == "hears"; });
		const bool isCovered = next != inDiary.end() && next->Seconds == entry->Seconds &&
		                       std::any_of(inCovers.begin(), inCovers.end(),
		                                   [&](const std::string& inCover) { return IsOf(*next, "hears", inCover); });
		if (!isCovered)
		{
			faults.push_back(Describe(*entry));
		}
	}
	return faults;
}

Faults ShotSoundsAreNotCutOff(const Diary& inDiary)
{
	// Automatic weapons fire with a loop, whose clip is created while the first shot plays.
	return BrokenOff(inDiary, "_shot", {"_shot", "Loop"});
}

Faults ReloadSoundsAreNotCutOff(const Diary& inDiary)
{
	return BrokenOff(inDiary, "_reload", {"_reload"});
}

Faults DoorSoundsAreNotCutOff(const Diary& inDiary)
{
	return BrokenOff(inDiary, "door_", {"door_"});
}

Faults AlmostDeadLineIsNotCutOff(const Diary& inDiary)
{
	return BrokenOff(inDiary, "AlmostDead", {"StartGame", "OneMinLeft", "ExtraTime", "WinRound", "LooseRound"});
}

Faults FanfareIsNotCutOff(const Diary& inDiary)
{
	Faults faults = BrokenOff(inDiary, "victory", {});
	const Faults ofDefeat = BrokenOff(inDiary, "defeat", {});
	faults.insert(faults.end(), ofDefeat.begin(), ofDefeat.end());
	return faults;
}

Faults WeaponsAreSilentUntilTheyAreUsed(const Diary& inDiary)
{
	Faults faults;
	for (const Entry& entry : inDiary)
	{
		for (const char* sound : {"_shot", "_reload", "shell_in", "pump", "Loop"})
		{
			if (IsOf(entry, "hears", sound) && Tells(entry, "Woke"))
			{
				faults.push_back(Describe(entry));
			}
		}
	}
	return faults;
}

Faults ShotsSoundTheSameAfterAReload(const Diary& inDiary)
{
	Faults faults;
	for (const Entry& entry : inDiary)
	{
		if (IsOf(entry, "hears", "_shot") && !Tells(entry, "at pitch 1.00"))
		{
			faults.push_back(Describe(entry));
		}
	}
	return faults;
}

// Voice lines about drills follow a matching state change: the drill started, was jammed or finished.
Faults DrillLinesMatchTheDrills(const Diary& inDiary)
{
	struct Change
	{
		const char* Line;
		const char* To;
		std::set<std::string> From;
	};
	const Change changes[] = {{"DrillStarted", "Drilling", {"Placing"}},
	                          {"DrillJammed", "Jammed", {"Drilling", "Jamming"}},
	                          {"SafeOpen", "Finished", {"Drilling", "Jamming"}}};
	Faults faults;
	std::map<std::string, std::string> states; // by drill
	std::map<std::string, int> news;           // how often each line may still be said
	for (const Entry& entry : inDiary)
	{
		const std::size_t colon = entry.What.find(": ");
		const std::string drill = entry.What.substr(0, colon);
		const std::string state = colon != std::string::npos ? entry.What.substr(colon + 2) : "";
		const std::string before = entry.Verb == "drill" ? std::exchange(states[drill], state) : "";
		for (const Change& change : changes)
		{
			if (entry.Verb == "drill" && state == change.To && change.From.contains(before))
			{
				++news[change.Line];
			}
			if (entry.Verb == "says" && Tells(entry, change.Line) && news[change.Line]-- <= 0)
			{
				faults.push_back(Describe(entry));
			}
		}
	}
	return faults;
}

// --- With the scores ---

// Returns the lead of Team1 in a line like "Round over after 147 s; Team1: 60 points, 60 in all, 6 kills; Team2: ...".
int LeadIn(const std::string& inLine, const char* inFormat)
{
	int first = 0;
	int second = 0;
	std::sscanf(inLine.substr(inLine.find("Team1")).c_str(), (std::string("Team1: ") + inFormat).c_str(), &first);
	std::sscanf(inLine.substr(inLine.find("Team2")).c_str(), (std::string("Team2: ") + inFormat).c_str(), &second);
	return first - second;
}

// A round's banner depends on the score of that round, the match's banner on both.
Faults BannersNameTheWinner(const Diary& inDiary, const std::vector<std::string>& inRounds)
{
	// The team that plays the heisters first is Team2.
	const std::vector<std::string> sides = Read(inDiary, "side");
	const int team = !sides.empty() && sides.front() == "Heisters" ? -1 : 1;
	const auto expect = [&](const std::vector<std::string>& inTexts, int inLead, const std::string& inWon,
	                        const std::string& inLost, Faults& outFaults) {
		const std::string right = inLead * team > 0 ? inWon : inLost;
		if (inLead != 0 && std::find(inTexts.begin(), inTexts.end(), right) == inTexts.end())
		{
			outFaults.push_back("no \"" + right + "\", but " + testing::PrintToString(inTexts));
		}
	};
	Faults faults;
	for (std::size_t i = 0; i < inRounds.size(); ++i)
	{
		const std::string round = "ROUND " + std::to_string(i + 1);
		expect(Read(inDiary, "round-banner"), LeadIn(inRounds[i], "%d"), round + " WON", round + " LOST", faults);
	}
	expect(Read(inDiary, "match-banner"), LeadIn(inRounds.back(), "%*d points, %d"), "VICTORY", "DEFEAT", faults);
	return faults;
}

// Rules that are known to be violated. Remove a rule here when its fault is fixed.
const std::set<std::string> KNOWN_FAULTS = {};

} // namespace

void ExpectDiaryToFollowTheRules(const std::vector<std::string>& inDiary, const std::vector<std::string>& inRounds)
{
	ASSERT_EQ(inRounds.size(), 2u);
	const Diary diary(inDiary.begin(), inDiary.end());
	const std::map<std::string, Faults> found = {
	    {"last minute is announced once per round", LastMinuteIsAnnouncedOncePerRound(diary)},
	    {"opening line is not cut off", OpeningLineIsNotCutOff(diary)},
	    {"respawn lines are only said in rounds", RespawnLinesAreOnlySaidInRounds(diary)},
	    {"hurry up is shown once in the last half minute", HurryUpIsShownOnceInTheLastHalfMinute(diary)},
	    {"rounds are seen in first person", RoundsAreSeenInFirstPerson(diary)},
	    {"countdown precedes each round", CountdownPrecedesEachRound(diary)},
	    {"clock shows the match time", ClockShowsTheMatchTime(diary)},
	    {"no internal text is shown", NoInternalTextIsShown(diary)},
	    {"screens do not overlap", ScreensDoNotOverlap(diary)},
	    {"result screens appear in order", ResultScreensAppearInOrder(diary)},
	    {"music plays only in the last minute", MusicPlaysOnlyInTheLastMinute(diary)},
	    {"shot sounds are not cut off", ShotSoundsAreNotCutOff(diary)},
	    {"reload sounds are not cut off", ReloadSoundsAreNotCutOff(diary)},
	    {"door sounds are not cut off", DoorSoundsAreNotCutOff(diary)},
	    {"almost dead line is not cut off", AlmostDeadLineIsNotCutOff(diary)},
	    {"fanfare is not cut off", FanfareIsNotCutOff(diary)},
	    {"weapons are silent until they are used", WeaponsAreSilentUntilTheyAreUsed(diary)},
	    {"shots sound the same after a reload", ShotsSoundTheSameAfterAReload(diary)},
	    {"drill lines match the drills", DrillLinesMatchTheDrills(diary)},
	    {"banners name the winner", BannersNameTheWinner(diary, inRounds)},
	};
	for (const auto& [rule, faults] : found)
	{
		if (!KNOWN_FAULTS.contains(rule))
		{
			EXPECT_THAT(faults, testing::IsEmpty()) << "The rule: " << rule;
		}
	}
}
