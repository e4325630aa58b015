/*
 * Turns pointer drags on a screen area into rotation of a previewed item or a character stage. The
 * base class tracks the drag and its start point, and its subclasses forward start, movement and
 * end to their manager. Movement is passed on as the total since the start, not as a step since
 * the last event.
 */
#include "game/menus/loadouts/turntable/UiRotate.h"

#include "engine/core/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"

#include <cmath>

using engine::PointerEvent;
using engine::Vector2;

namespace
{

const engine::Registration<UiRotateItem> UI_ROTATE_ITEM_REGISTRATION("UiRotateItem");
const engine::Registration<UiRotateModel> UI_ROTATE_MODEL_REGISTRATION("UiRotateModel");

constexpr float TURN_GAIN = -2.0f;
constexpr float TILT_GAIN = 120.0f;
constexpr float MIN_TILT = 0.05f; // fraction of the viewport's height

} // namespace

void UiRotateArea::HandleDragBegan(const PointerEvent& inEvent)
{
	// The press must have begun on this object, compared by name; a drag that merely crosses the
	// area doesn't turn anything.
	if (inEvent.PressHit && inEvent.PressHit->Name() == Holder().Name())
	{
		m_IsDragging = true;
		m_StartPos = inEvent.Position;
		BeginTurning();
	}
}

void UiRotateArea::HandleDragEnded(const PointerEvent&)
{
	// Also reached from `HandleDisabled`, so the flag keeps `EndTurning` from running without a
	// matching `BeginTurning`.
	if (m_IsDragging)
	{
		m_IsDragging = false;
		EndTurning();
	}
}

// The player may leave the page with the back key during a drag.
void UiRotateArea::HandleDisabled()
{
	HandleDragEnded({});
}

Vector2 UiRotateArea::DragFraction(const PointerEvent& inEvent) const
{
	const Vector2 way = inEvent.Position - m_StartPos;
	// Without a camera, the whole screen is the measure.
	const engine::Rect picture = m_CameraUsed ? m_CameraUsed->PixelRect()
	                                          : engine::Rect{0.0f, 0.0f, static_cast<float>(engine::Screen::Width()),
	                                                         static_cast<float>(engine::Screen::Height())};
	return {way.X / picture.Width, way.Y / picture.Height};
}

void UiRotateItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Manager3DItems", &UiRotateItem::m_Manager3DItems);
	outType.Field("m_CameraUsed", &UiRotateItem::m_CameraUsed);
}

void UiRotateItem::BeginTurning()
{
	_verticalDragging = false;
	m_Manager3DItems->StartDrag();
}

void UiRotateItem::HandleDragged(const PointerEvent& inEvent)
{
	if (m_IsDragging)
	{
		const Vector2 way = DragFraction(inEvent);
		// Once the drag has passed the threshold, tilting stays on until the next drag. A fraction
		// of 0.04 first gives no tilt, 0.1 gives 12, and going back to 0.04 then gives 4.8.
		_verticalDragging = _verticalDragging || std::abs(way.Y) >= MIN_TILT;
		m_Manager3DItems->Drag(way.X * TURN_GAIN, _verticalDragging ? way.Y * TILT_GAIN : 0.0f, false);
	}
}

void UiRotateItem::EndTurning()
{
	// Disabling can end a drag too, and the manager may be gone by then.
	if (m_Manager3DItems)
	{
		m_Manager3DItems->FinishDrag();
	}
}

void UiRotateItem::HandlePointerClick(const PointerEvent&)
{
	if (!m_IsDragging)
	{
		m_Manager3DItems->Click(false);
	}
}

void UiRotateModel::Describe(engine::TypeDescription& outType)
{
	outType.Field("dragType", &UiRotateModel::dragType);
	outType.Field("Manager3Dobjects", &UiRotateModel::Manager3Dobjects);
	outType.Field("CameraUsed", &UiRotateModel::m_CameraUsed);
}

void UiRotateModel::BeginTurning()
{
	Manager3Dobjects->StartDrag(dragType);
}

void UiRotateModel::HandleDragged(const PointerEvent& inEvent)
{
	if (m_IsDragging)
	{
		// Horizontal movement alone counts here: half the viewport's width to the right gives -1.
		Manager3Dobjects->Drag(dragType, DragFraction(inEvent).X * TURN_GAIN);
	}
}

void UiRotateModel::EndTurning()
{
	if (Manager3Dobjects)
	{
		Manager3Dobjects->FinishDrag(dragType);
	}
}

void UiRotateModel::HandlePointerClick(const PointerEvent&)
{
	Manager3Dobjects->Click(false);
}
