#include "engine/ui/UiRect.h"

#include "engine/core/Fields.h"

#include <cmath>

namespace engine
{

namespace
{

const Registration<UiRect> UI_RECT_REGISTRATION("UiRect");

struct NamedAnchors
{
	std::string_view Name;
	UiAnchors Anchors;
};

constexpr NamedAnchors NAMED_ANCHORS[] = {
    {"TopLeft", {{0.0f, 1.0f}, {0.0f, 1.0f}}},     {"Top", {{0.5f, 1.0f}, {0.5f, 1.0f}}},
    {"TopRight", {{1.0f, 1.0f}, {1.0f, 1.0f}}},    {"Left", {{0.0f, 0.5f}, {0.0f, 0.5f}}},
    {"Center", {{0.5f, 0.5f}, {0.5f, 0.5f}}},      {"Right", {{1.0f, 0.5f}, {1.0f, 0.5f}}},
    {"BottomLeft", {{0.0f, 0.0f}, {0.0f, 0.0f}}},  {"Bottom", {{0.5f, 0.0f}, {0.5f, 0.0f}}},
    {"BottomRight", {{1.0f, 0.0f}, {1.0f, 0.0f}}}, {"LeftEdge", {{0.0f, 0.0f}, {0.0f, 1.0f}}},
    {"RightEdge", {{1.0f, 0.0f}, {1.0f, 1.0f}}},   {"TopEdge", {{0.0f, 1.0f}, {1.0f, 1.0f}}},
    {"BottomEdge", {{0.0f, 0.0f}, {1.0f, 0.0f}}},  {"Row", {{0.0f, 0.5f}, {1.0f, 0.5f}}},
    {"Column", {{0.5f, 0.0f}, {0.5f, 1.0f}}},      {"Fill", {{0.0f, 0.0f}, {1.0f, 1.0f}}},
};

Vector2 Multiply(Vector2 inA, Vector2 inB)
{
	return {inA.X * inB.X, inA.Y * inB.Y};
}

Vector2 AnchorSpan(const UiAnchors& inAnchors)
{
	return inAnchors.Max - inAnchors.Min;
}

} // namespace

void ReadValue(const ValueSource& inSource, UiAnchors& outValue)
{
	const std::string text = inSource.Text();
	for (const NamedAnchors& named : NAMED_ANCHORS)
	{
		if (named.Name == text)
		{
			outValue = named.Anchors;
			return;
		}
	}
	Rect numbers;
	ReadValue(inSource, numbers);
	outValue = {{numbers.X, numbers.Y}, {numbers.Width, numbers.Height}};
}

void ReadValue(const ValueSource& inSource, UiMargins& outValue)
{
	Rect numbers;
	ReadValue(inSource, numbers);
	outValue = {numbers.X, numbers.Y, numbers.Width, numbers.Height};
}

UiRect::UiRect() : m_Pivot{std::nanf(""), std::nanf("")}
{
}

UiRect* UiRect::Find(const SceneObject& inObject)
{
	static const ComponentType& type = ComponentType::Of<UiRect>();
	for (Component* component : inObject.Components())
	{
		if (&component->Type() == &type)
		{
			return static_cast<UiRect*>(component);
		}
	}
	return nullptr;
}

UiRect& UiRect::Get(SceneObject& inObject)
{
	UiRect* rect = Find(inObject);
	return rect != nullptr ? *rect : inObject.AddComponent<UiRect>();
}

void UiRect::Prepare()
{
	if (m_IsPrepared)
	{
		ApplyObjectMove();
		return;
	}
	m_IsPrepared = true;
	const Vector2 span = AnchorSpan(m_Anchors);
	if (std::isnan(m_Pivot.X))
	{
		m_Pivot = (m_Anchors.Min + m_Anchors.Max) * 0.5f;
	}
	if (span.X > 0.0f)
	{
		m_SizeDelta.X = -m_Margins.Left - m_Margins.Right;
		m_Position.X = m_Margins.Left + m_SizeDelta.X * m_Pivot.X;
	}
	if (span.Y > 0.0f)
	{
		m_SizeDelta.Y = -m_Margins.Bottom - m_Margins.Top;
		m_Position.Y = m_Margins.Bottom + m_SizeDelta.Y * m_Pivot.Y;
	}
	m_PlacedParent = Holder().Parent();
	ApplyObjectMove();
	Place();
}

void UiRect::ApplyObjectMove()
{
	const Vector3& local = Holder().LocalPosition();
	const bool isMoved = !(Vector2{local.X, local.Y} == m_Placed);
	if (isMoved)
	{
		m_PlacedParent = Holder().Parent();
		m_Position = Vector2{local.X, local.Y} - AnchorPoint();
	}
	if (isMoved || m_PlacedParent != Holder().Parent())
	{
		Place();
	}
}

void UiRect::Place()
{
	SceneObject& object = Holder();
	m_PlacedParent = object.Parent();
	const Vector2 place = AnchorPoint() + m_Position;
	const Vector3 local = object.LocalPosition();
	m_Placed = place;
	if (place.X != local.X || place.Y != local.Y)
	{
		object.SetLocalPosition({place.X, place.Y, local.Z});
	}
	const Vector2 size = m_SizeDelta + Multiply(AnchorSpan(m_Anchors), ParentSize());
	if (size.X != m_Size.X || size.Y != m_Size.Y)
	{
		m_Size = size;
		PlaceChildren();
	}
}

void UiRect::PlaceChildren()
{
	for (const SceneObject* child : Holder().Children())
	{
		UiRect* rect = Find(*child);
		if (rect != nullptr && rect->m_IsPrepared)
		{
			// Keeps moves by other code, relative to the old anchors.
			const Vector3& local = child->LocalPosition();
			rect->m_Position += Vector2{local.X, local.Y} - rect->m_Placed;
			rect->Place();
		}
	}
}

Vector2 UiRect::ParentSize() const
{
	const SceneObject* parent = Holder().Parent();
	UiRect* rect = parent != nullptr ? Find(*parent) : nullptr;
	return rect != nullptr ? rect->Size() : Vector2();
}

Vector2 UiRect::AnchorPoint() const
{
	const SceneObject* parent = Holder().Parent();
	UiRect* rect = parent != nullptr ? Find(*parent) : nullptr;
	if (rect == nullptr)
	{
		return {};
	}
	const Vector2 size = rect->Size();
	return Multiply(m_Anchors.Min + Multiply(AnchorSpan(m_Anchors), m_Pivot) - rect->m_Pivot, size);
}

void UiRect::SetAnchors(Vector2 inMin, Vector2 inMax)
{
	Prepare();
	m_Anchors = {inMin, inMax};
	Place();
}

Vector2 UiRect::Pivot()
{
	Prepare();
	return m_Pivot;
}

void UiRect::SetPivot(Vector2 inPivot)
{
	Prepare();
	m_Pivot = inPivot;
	Place();
	PlaceChildren();
}

Vector2 UiRect::AnchoredPosition()
{
	Prepare();
	return m_Position;
}

void UiRect::SetAnchoredPosition(Vector2 inPosition)
{
	Prepare();
	m_Position = inPosition;
	Place();
}

Vector2 UiRect::SizeDelta()
{
	Prepare();
	return m_SizeDelta;
}

void UiRect::SetSizeDelta(Vector2 inSize)
{
	Prepare();
	m_SizeDelta = inSize;
	Place();
}

Vector2 UiRect::OffsetMin()
{
	Prepare();
	return m_Position - Multiply(m_SizeDelta, m_Pivot);
}

void UiRect::SetOffsetMin(Vector2 inOffset)
{
	const Vector2 max = OffsetMax();
	m_SizeDelta = max - inOffset;
	m_Position = inOffset + Multiply(m_SizeDelta, m_Pivot);
	Place();
}

Vector2 UiRect::OffsetMax()
{
	return OffsetMin() + m_SizeDelta;
}

void UiRect::SetOffsetMax(Vector2 inOffset)
{
	const Vector2 min = OffsetMin();
	m_SizeDelta = inOffset - min;
	m_Position = min + Multiply(m_SizeDelta, m_Pivot);
	Place();
}

Vector2 UiRect::Size()
{
	Prepare();
	return m_Size;
}

void UiRect::SetSize(Vector2 inSize)
{
	Prepare();
	SetSizeDelta(inSize - Multiply(AnchorSpan(m_Anchors), ParentSize()));
}

Rect UiRect::Local()
{
	Prepare();
	return {-m_Size.X * m_Pivot.X, -m_Size.Y * m_Pivot.Y, m_Size.X, m_Size.Y};
}

std::array<Vector3, 4> UiRect::WorldCorners()
{
	const Rect local = Local();
	const SceneObject& object = Holder();
	return {object.TransformPoint({local.X, local.Y, 0.0f}), object.TransformPoint({local.X, local.Top(), 0.0f}),
	        object.TransformPoint({local.Right(), local.Top(), 0.0f}),
	        object.TransformPoint({local.Right(), local.Y, 0.0f})};
}

void UiRect::Describe(TypeDescription& outType)
{
	outType.Field("Anchors", &UiRect::m_Anchors);
	outType.Field("Pivot", &UiRect::m_Pivot);
	outType.Field("Position", &UiRect::m_Position);
	outType.Field("Size", &UiRect::m_SizeDelta);
	outType.Field("Margins", &UiRect::m_Margins);
}

} // namespace engine
