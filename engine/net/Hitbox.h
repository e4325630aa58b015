#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

#include <optional>
#include <vector>

namespace engine
{

class NetEntity;

// A box on a bone, in the bone's local space. The server records its positions for lag compensation.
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
	// Returns the point of the box nearest to inPoint, both in world space.
	Vector3 FindNearest(const Vector3& inPoint) const;

	static void Describe(TypeDescription& outType);

private:
	BodyPart m_Part = BodyPart::Other;
	Vector3 m_Center;
	Vector3 m_BoxSize = Vector3::One();
	Quaternion m_Rotation; // limbs lie across the axes of their bones
};

// The hitboxes of one character, on its root object. While it is disabled, the character can't be hit.
class HitboxBody final : public Component
{
public:
	const std::vector<Ref<Hitbox>>& Hitboxes() const { return m_Hitboxes; }
	void SetHitboxes(const std::vector<Hitbox*>& inHitboxes);
	// How much larger than its bones the character is displayed, measured from the ground.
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

// Lag compensation: keeps the hitboxes of the last two seconds by server frame, to rewind to what the shooter saw when
// a shot is tested. Only recorded on the server; elsewhere nothing is ever hit.
class HitboxHistory
{
public:
	// Returns all hitboxes on the infinite ray as they were in that frame, in no particular order. Between two frames,
	// they are interpolated as clients display them. If the frame is not recorded, the nearest one is used. The list is
	// valid until the next call.
	static const std::vector<HitboxHit>& CastRay(const Vector3& inOrigin, const Vector3& inDirection,
	                                             double inServerFrame);

	// Returns the position of the body's object in that frame, or std::nullopt if it is not recorded.
	static std::optional<Vector3> FindBody(const HitboxBody& inBody, int inServerFrame);
	// Returns the centre of that body part's hitbox in that frame, or std::nullopt if it is not recorded.
	static std::optional<Vector3> FindPosition(const HitboxBody& inBody, Hitbox::BodyPart inPart, int inServerFrame);
	// Returns the point of the body's hitboxes nearest to inPoint in that frame, or std::nullopt if it is not recorded.
	static std::optional<Vector3> FindNearest(const HitboxBody& inBody, const Vector3& inPoint, int inServerFrame);

	// Records the current hitboxes, at most once a frame. Called by engine/net.
	static void Record(int inServerFrame);
	static void Clear();
};

} // namespace engine
