#include "game/defs/match/ScoreDefs.h"

#include <map>

namespace ScoreDefs
{

namespace
{

std::map<EventType, int>& Scores()
{
	static std::map<EventType, int> scores = {
	    {EventType::AllDefended, 125},
	    {EventType::AllOpened, 125},
	    {EventType::AssistedKill, 0},
	    {EventType::BulletHit, 0},
	    {EventType::BulletMissed, 0},
	    {EventType::Drilling, 5},
	    {EventType::GrenadeThrown, 0},
	    {EventType::HeadShot, 0},
	    {EventType::Kill, 10},
	    {EventType::KillFriendly, 0},
	    {EventType::SafeStandardDrilled, 200},
	    {EventType::SafePremiumDrilled, 400},
	    {EventType::SafeStandardBag, 50},
	    {EventType::SafeStandardJammed, 20},
	    {EventType::SafeStandardStarted, 10},
	    {EventType::SafePremiumBag, 100},
	    {EventType::SafePremiumJammed, 30},
	    {EventType::SafePremiumStarted, 20},
	};
	return scores;
}

} // namespace

int GetScore(EventType inEvent)
{
	const auto found = Scores().find(inEvent);
	return found != Scores().end() ? found->second : 0;
}

void SetScore(EventType inEvent, int inPoints)
{
	Scores()[inEvent] = inPoints;
}

} // namespace ScoreDefs
