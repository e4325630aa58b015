#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

#include <optional>
#include <vector>

namespace engine
{

class NetEntity;

// A box on a bone, in the bone's own space. The server remembers where it was.
class Hitbox final : public Component
{
public:
	enum class BodyPart
	{
		Other,
		Head,
		Chest
	};

	BodyPart Part() const { return m_Part; }
	const Vector3& Center() const { return m_Center; }
	const Vector3& BoxSize() const { return m_BoxSize; }
	const Quaternion& BoxRotation() const { return m_Rotation; }
	void Set(BodyPart inPart, const Vector3& inCenter, const Vector3& inBoxSize);

	static void Describe(TypeDescription& outType);

private:
	BodyPart m_Part = BodyPart::Other;
	Vector3 m_Center;
	Vector3 m_BoxSize = Vector3::One();
	Quaternion m_Rotation; // for limbs, which lie across their bones' axes
};

// The hitboxes of one character, on its root. Switched off, it cannot be hit.
class HitboxBody final : public Component
{
public:
	const std::vector<Ref<Hitbox>>& Hitboxes() const { return m_Hitboxes; }
	void SetHitboxes(const std::vector<Hitbox*>& inHitboxes);
	// How much larger than its bones others see it, from the ground up.
	float Scale() const { return m_Scale; }
	void SetScale(float inScale) { m_Scale = inScale; }

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(TypeDescription& outType);

private:
	std::vector<Ref<Hitbox>> m_Hitboxes;
	float m_Scale = 1.0f;
};

struct HitboxHit
{
	HitboxBody* Body = nullptr;
	Hitbox* Box = nullptr;
	float Distance = 0.0f;
};

// Where the hitboxes were in the last seconds, by server frame. On the server alone; elsewhere nothing is ever hit.
class HitboxHistory
{
public:
	// Every box along the endless ray as it stood in that frame, near or far in no order. A frame that is not
	// remembered any more, or not yet there, means the nearest that is. The list is good until the next cast.
	static const std::vector<HitboxHit>& CastRay(const Vector3& inOrigin, const Vector3& inDirection,
	                                             int inServerFrame);

	// The middle of the body's box of that kind in that frame; none when that is not remembered.
	static std::optional<Vector3> FindPosition(const HitboxBody& inBody, Hitbox::BodyPart inPart, int inServerFrame);
	// Where the body's boxes came nearest to that point in that frame; none when that is not remembered.
	static std::optional<Vector3> FindNearest(const HitboxBody& inBody, const Vector3& inPoint, int inServerFrame);

	// For the layer: remembers the present places, at most once a frame.
	static void Record(int inServerFrame);
	static void Clear();
};

} // namespace engine
