#include "game/menus/loadouts/GridSelectionOverlay.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr float TOLERANCE = 1e-6f;
constexpr float SCROLL_TOLERANCE = 1e-3f; // tolerance for scroll positions, 0 to 1

bool IsAbout(float inA, float inB)
{
	return std::abs(inA - inB) <= TOLERANCE * std::max(1.0f, std::max(std::abs(inA), std::abs(inB)));
}

} // namespace

void GridSelectionOverlay::DescribeBase(engine::TypeDescription& outType)
{
	outType.Field("ScrollRect", &GridSelectionOverlay::ScrollRect);
	outType.Field("ScrollRectTrans", &GridSelectionOverlay::ScrollRectTrans);
	outType.Field("ScrollContentTrans", &GridSelectionOverlay::ScrollContentTrans);
	outType.Field("Grid", &GridSelectionOverlay::Grid);
}

void GridSelectionOverlay::HandleCreated()
{
	_rectTransform = engine::UiRect::Get(Holder());
}

void GridSelectionOverlay::StopScrolling()
{
	_taskMove.Stop();
	_taskMove = {};
}

void GridSelectionOverlay::GoTo(const engine::SceneObject& inCell)
{
	StopScrolling();
	CalculateDesiredNormalizedPos(inCell);
	// The whole list is visible.
	if (ScrollContentTrans->Size().Y <= ScrollRectTrans->Size().Y)
	{
		return;
	}
	const float present = ScrollRect->VerticalPosition();
	if (_desiredMinNormalizedVertPos < present)
	{
		_taskMove = StartTask(ScrollToItem(_desiredMinNormalizedVertPos));
	}
	else if (_desiredMaxNormalizedVertPos > present)
	{
		_taskMove = StartTask(ScrollToItem(_desiredMaxNormalizedVertPos));
	}
}

void GridSelectionOverlay::CalculateDesiredNormalizedPos(const engine::SceneObject& inCell)
{
	const std::vector<engine::SceneObject*>& cells = inCell.Parent()->Children();
	_rectTransform->SetSize(engine::UiRect::Get(*cells[static_cast<std::size_t>(inCell.SiblingIndex())]).Size());
	const float room = ScrollContentTrans->Size().Y - ScrollRectTrans->Size().Y;
	const float step = room > 0.0f ? (Grid->CellSize().Y + Grid->Spacing().Y) / room : 0.0f;
	int columns = 0;
	while (columns < static_cast<int>(cells.size()) &&
	       IsAbout(cells[static_cast<std::size_t>(columns)]->LocalPosition().Y, cells.front()->LocalPosition().Y))
	{
		++columns;
	}
	const int row = inCell.SiblingIndex() / columns;
	const int rows = (static_cast<int>(cells.size()) + columns - 1) / columns;
	_desiredMinNormalizedVertPos = step * static_cast<float>(rows - row - 1);
	_desiredMaxNormalizedVertPos = 1.0f - step * static_cast<float>(row);
}

engine::Task GridSelectionOverlay::ScrollToItem(float inPosition)
{
	constexpr float LONGEST = 1.0f;
	constexpr float SECONDS = 0.3f;
	constexpr float STRENGTH = 8.0f;
	const float start = ScrollRect->VerticalPosition();
	float last = start;
	float elapsed = 0.0f;
	// If the player drags the grid meanwhile, the animation ends and the grid jumps to the target.
	while (elapsed < LONGEST && std::abs(ScrollRect->VerticalPosition() - last) < SCROLL_TOLERANCE)
	{
		const float progress = engine::Clamp01(elapsed / SECONDS);
		ScrollRect->SetVerticalPosition(NewMenus::Utils::SpringLerp(start, inPosition, STRENGTH, progress));
		last = ScrollRect->VerticalPosition();
		if (std::abs(last - inPosition) < SCROLL_TOLERANCE)
		{
			break;
		}
		co_await engine::NextFrame();
		elapsed += engine::Time::Delta();
	}
	ScrollRect->SetVerticalPosition(inPosition);
}

float NewMenus::Utils::SpringLerp(float inFrom, float inTo, float inStrength, float inDeltaTime)
{
	constexpr float STEP = 0.001f;
	const int steps = static_cast<int>(std::nearbyint(std::min(inDeltaTime, 1.0f) / STEP));
	const float share = std::clamp(inStrength * STEP, 0.0f, 1.0f);
	float value = inFrom;
	for (int i = 0; i < steps; ++i)
	{
		value += (inTo - value) * share;
	}
	return value;
}
