#include "engine/ui/InheritedState.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const CanvasGroup* GroupOn(const SceneObject& inObject)
{
	const UiRect* rect = UiRect::Find(inObject);
	return rect != nullptr ? rect->Parts().Group : nullptr;
}

} // namespace

Vector2 ElementTransform::ToLocal(Vector2 inPoint) const
{
	const Vector2 way = inPoint - Origin;
	const float area = Right.X * Up.Y - Right.Y * Up.X;
	// An element seen edge-on contains no point.
	return area != 0.0f ? Vector2{(way.X * Up.Y - way.Y * Up.X) / area, (way.Y * Right.X - way.X * Right.Y) / area}
	                    : Vector2{1e9f, 1e9f};
}

Rect ElementTransform::ToDrawing(const Rect& inLocal) const
{
	const Vector2 center = ToDrawing(inLocal.Center());
	const Vector2 half{(std::abs(Right.X) * inLocal.Width + std::abs(Up.X) * inLocal.Height) * 0.5f,
	                   (std::abs(Right.Y) * inLocal.Width + std::abs(Up.Y) * inLocal.Height) * 0.5f};
	return {center.X - half.X, center.Y - half.Y, half.X * 2.0f, half.Y * 2.0f};
}

CanvasPlane::CanvasPlane(const Canvas& inRoot) : m_IsInWorld(inRoot.Mode() != CanvasMode::Overlay)
{
	if (m_IsInWorld)
	{
		m_Origin = inRoot.Holder().Position();
		m_Rotation = inRoot.Holder().Rotation().Inverse();
		m_Scale = 1.0f / inRoot.Holder().WorldScale().X;
	}
}

ElementTransform CanvasPlane::PlaceOf(const SceneObject& inObject) const
{
	const Quaternion rotation = m_Rotation * inObject.Rotation();
	const Vector3 scale = inObject.WorldScale() * m_Scale;
	const Vector3 right = rotation * Vector3{scale.X, 0.0f, 0.0f};
	const Vector3 up = rotation * Vector3{0.0f, scale.Y, 0.0f};
	return {ToDrawing(inObject.Position()), {right.X, right.Y}, {up.X, up.Y}};
}

Vector2 CanvasPlane::ToDrawing(const Vector3& inWorld) const
{
	const Vector3 place = m_Rotation * (inWorld - m_Origin) * m_Scale;
	return {place.X, place.Y};
}

void InheritedState::AddGroup(const UiRect& inRect)
{
	if (const CanvasGroup* group = inRect.Parts().Group)
	{
		const bool isFirst = group->IgnoresParentGroups();
		Alpha = (isFirst ? 1.0f : Alpha) * group->Alpha();
		BlocksPointers = (isFirst || BlocksPointers) && group->BlocksPointers();
	}
}

void InheritedState::AddMask(UiRect& inRect, const CanvasPlane& inPlane)
{
	if (inRect.Parts().Mask != nullptr)
	{
		const Rect area = inPlane.PlaceOf(inRect.Holder()).ToDrawing(inRect.Local());
		const float right = std::min(Clip.Right(), area.Right());
		const float top = std::min(Clip.Top(), area.Top());
		Clip.X = std::max(Clip.X, area.X);
		Clip.Y = std::max(Clip.Y, area.Y);
		Clip.Width = std::max(right - Clip.X, 0.0f);
		Clip.Height = std::max(top - Clip.Y, 0.0f);
	}
}

InheritedState InheritedState::Above(const SceneObject& inObject)
{
	InheritedState state;
	if (const SceneObject* parent = inObject.Parent())
	{
		state = Above(*parent);
		if (const UiRect* rect = UiRect::Find(*parent))
		{
			state.AddGroup(*rect);
		}
	}
	return state;
}

bool InheritedState::IsInteractable(const SceneObject& inObject)
{
	for (const SceneObject* object = &inObject; object != nullptr; object = object->Parent())
	{
		const CanvasGroup* group = GroupOn(*object);
		if (group != nullptr && !group->IsInteractable())
		{
			return false;
		}
		if (group != nullptr && group->IgnoresParentGroups())
		{
			return true;
		}
	}
	return true;
}

bool InheritedState::IsClosing(const SceneObject& inObject)
{
	for (const SceneObject* object = &inObject; object != nullptr; object = object->Parent())
	{
		const CanvasGroup* group = GroupOn(*object);
		if (group != nullptr && group->IsClosing())
		{
			return true;
		}
	}
	return false;
}

} // namespace engine
