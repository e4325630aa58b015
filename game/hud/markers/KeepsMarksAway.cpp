#include "game/hud/markers/KeepsMarksAway.h"

#include "engine/core/Fields.h"
#include "game/hud/markers/IndicatorHUDBase.h"

namespace
{

const engine::Registration<KeepsMarksAway> KEEPS_MARKS_AWAY_REGISTRATION("KeepsMarksAway");

std::vector<const KeepsMarksAway*>& Shown()
{
	static std::vector<const KeepsMarksAway*> shown;
	return shown;
}

} // namespace

void KeepsMarksAway::HandleEnabled()
{
	Shown().push_back(this);
}

void KeepsMarksAway::HandleDisabled()
{
	std::erase(Shown(), this);
}

std::vector<engine::Rect> KeepsMarksAway::TakenFrom(engine::Vector2 inReach, const engine::SceneObject* inPart)
{
	std::vector<engine::Rect> taken;
	for (const KeepsMarksAway* part : Shown())
	{
		if (&part->Holder() == inPart)
		{
			continue;
		}
		const engine::Rect place = IndicatorHUDBase::PlaceOnScreen(part->Holder());
		taken.push_back({place.X - inReach.X, place.Y - inReach.Y, place.Width + 2.0f * inReach.X,
		                 place.Height + 2.0f * inReach.Y});
	}
	return taken;
}
