#include "game/hud/markers/MarkerExclusionArea.h"

#include "engine/core/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "game/hud/markers/IndicatorHUDBase.h"
#include "game/presentation/cameras/CameraProfileManager.h"

#include <algorithm>
#include <optional>

using engine::Vector2;

namespace
{

const engine::Registration<MarkerExclusionArea> MARKER_EXCLUSION_AREA_REGISTRATION("MarkerExclusionArea");

constexpr float READABLE = 3.0f; // metres

std::vector<const MarkerExclusionArea*>& Shown()
{
	static std::vector<const MarkerExclusionArea*> shown;
	return shown;
}

// Returns the element's area on the screen. A display in the world only counts when it is near enough to be read;
// otherwise returns std::nullopt.
std::optional<engine::Rect> PlaceOf(engine::SceneObject& inPart)
{
	const engine::Canvas* canvas = engine::Canvas::Find(inPart);
	if (canvas == nullptr || canvas->Mode() != engine::CanvasMode::World)
	{
		return IndicatorHUDBase::PlaceOnScreen(inPart);
	}
	const engine::Camera* eyes = CameraProfileManagerBase::PlayerCamera();
	if (eyes == nullptr)
	{
		return {};
	}
	const Vector2 size = IndicatorHUDBase::ScreenSize();
	Vector2 least = size;
	Vector2 most;
	for (const engine::Vector3& corner : engine::UiRect::Get(inPart).WorldCorners())
	{
		const engine::Vector3 point = eyes->WorldToViewport(corner);
		if (point.Z <= 0.0f || point.Z > READABLE)
		{
			return {};
		}
		least = {std::min(least.X, point.X * size.X), std::min(least.Y, point.Y * size.Y)};
		most = {std::max(most.X, point.X * size.X), std::max(most.Y, point.Y * size.Y)};
	}
	return engine::Rect{least.X, least.Y, most.X - least.X, most.Y - least.Y};
}

} // namespace

void MarkerExclusionArea::HandleEnabled()
{
	Shown().push_back(this);
}

void MarkerExclusionArea::HandleDisabled()
{
	std::erase(Shown(), this);
}

std::vector<engine::Rect> MarkerExclusionArea::AvoidedAreas(engine::Vector2 inReach, const engine::SceneObject* inPart)
{
	std::vector<engine::Rect> taken;
	for (const MarkerExclusionArea* part : Shown())
	{
		if (&part->Holder() == inPart)
		{
			continue;
		}
		if (const std::optional<engine::Rect> place = PlaceOf(part->Holder()))
		{
			taken.push_back({place->X - inReach.X, place->Y - inReach.Y, place->Width + 2.0f * inReach.X,
			                 place->Height + 2.0f * inReach.Y});
		}
	}
	return taken;
}
