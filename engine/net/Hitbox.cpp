#include "engine/net/Hitbox.h"

#include "engine/core/Fields.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <optional>
#include <span>

namespace engine
{

namespace
{

const Registration<Hitbox> BOX("Hitbox");
const Registration<HitboxBody> BODY("HitboxBody");

std::vector<HitboxBody*>& LivingBodies()
{
	static std::vector<HitboxBody*> bodies;
	return bodies;
}

struct PlacedBox
{
	Vector3 Center;
	Quaternion Rotation;
	Vector3 HalfSize;
};

struct BoxRecord : PlacedBox
{
	Ref<Hitbox> Box;
};

struct BodyRecord
{
	Ref<HitboxBody> Body;
	Vector3 Feet;
	std::size_t FirstBox = 0;
	std::size_t BoxCount = 0;
	// Bounding sphere of all boxes, because most rays miss.
	Vector3 Center;
	float Radius = 0.0f;
};

struct FrameRecord
{
	int Frame = -1;
	std::vector<BodyRecord> Bodies;
	std::vector<BoxRecord> Boxes;
};

// Two seconds, more than the latency of any player.
std::array<FrameRecord, 60> g_Frames;

void RecordBody(HitboxBody& inBody, FrameRecord& outFrame)
{
	BodyRecord& body = outFrame.Bodies.emplace_back();
	body.Body = inBody;
	body.FirstBox = outFrame.Boxes.size();
	const Vector3 feet = inBody.Holder().Position();
	body.Feet = feet;
	for (const Ref<Hitbox>& box : inBody.Hitboxes())
	{
		if (box && box->IsRunning())
		{
			const SceneObject& bone = box->Holder();
			const Vector3 center = feet + (bone.TransformPoint(box->Center()) - feet) * inBody.Scale();
			outFrame.Boxes.push_back({{center, bone.Rotation() * box->BoxRotation(),
			                           Scale(box->BoxSize(), bone.WorldScale()) * (0.5f * inBody.Scale())},
			                          box});
			body.Center += outFrame.Boxes.back().Center;
		}
	}
	body.BoxCount = outFrame.Boxes.size() - body.FirstBox;
	body.Center = body.Center / static_cast<float>(std::max<std::size_t>(body.BoxCount, 1));
	for (std::size_t i = body.FirstBox; i < outFrame.Boxes.size(); ++i)
	{
		const BoxRecord& box = outFrame.Boxes[i];
		body.Radius = std::max(body.Radius, Distance(body.Center, box.Center) + box.HalfSize.Length());
	}
}

// Returns the distance at which the ray enters the box, 0 from inside, or std::nullopt if it misses.
std::optional<float> HitBox(const PlacedBox& inBox, const Vector3& inOrigin, const Vector3& inDirection)
{
	const Quaternion toBox = inBox.Rotation.Inverse();
	const Vector3 origin = toBox * (inOrigin - inBox.Center);
	const Vector3 direction = toBox * inDirection;
	const std::array<std::array<float, 3>, 3> axes{{{origin.X, direction.X, inBox.HalfSize.X},
	                                                {origin.Y, direction.Y, inBox.HalfSize.Y},
	                                                {origin.Z, direction.Z, inBox.HalfSize.Z}}};
	float enter = 0.0f;
	float leave = std::numeric_limits<float>::max();
	for (const auto& [start, speed, half] : axes)
	{
		if (std::abs(speed) < 1e-8f)
		{
			if (std::abs(start) > half)
			{
				return std::nullopt;
			}
			continue;
		}
		const float first = (-half - start) / speed;
		const float second = (half - start) / speed;
		enter = std::max(enter, std::min(first, second));
		leave = std::min(leave, std::max(first, second));
	}
	return enter <= leave ? std::optional(enter) : std::nullopt;
}

Vector3 NearestIn(const PlacedBox& inBox, const Vector3& inPoint)
{
	const Vector3 point = inBox.Rotation.Inverse() * (inPoint - inBox.Center);
	const Vector3& half = inBox.HalfSize;
	const Vector3 inside{std::clamp(point.X, -half.X, half.X), std::clamp(point.Y, -half.Y, half.Y),
	                     std::clamp(point.Z, -half.Z, half.Z)};
	return inBox.Center + inBox.Rotation * inside;
}

const FrameRecord& FrameAt(int inServerFrame)
{
	return g_Frames[static_cast<std::size_t>(inServerFrame) % g_Frames.size()];
}

// Returns nullptr if the body is not recorded in exactly that frame.
const BodyRecord* FindRecord(const HitboxBody& inBody, int inServerFrame)
{
	const FrameRecord& record = FrameAt(inServerFrame);
	const auto body = std::find_if(record.Bodies.begin(), record.Bodies.end(),
	                               [&](const BodyRecord& inRecord) { return inRecord.Body.Get() == &inBody; });
	return record.Frame == inServerFrame && body != record.Bodies.end() ? &*body : nullptr;
}

// The body's boxes in exactly that frame; empty if it is not recorded.
std::span<const BoxRecord> BoxesOf(const HitboxBody& inBody, int inServerFrame)
{
	const BodyRecord* body = FindRecord(inBody, inServerFrame);
	return body != nullptr ? std::span(FrameAt(inServerFrame).Boxes).subspan(body->FirstBox, body->BoxCount)
	                       : std::span<const BoxRecord>();
}

// In metres per frame. A body that is farther away was placed somewhere else.
constexpr float MAX_MOVEMENT = 3.0f;

bool PassesNear(const BodyRecord& inBody, const Vector3& inOrigin, const Vector3& inDirection)
{
	const Vector3 toCenter = inBody.Center - inOrigin;
	const float along = std::max(Dot(toCenter, inDirection), 0.0f);
	const float distance = inBody.Radius + MAX_MOVEMENT;
	return (toCenter - inDirection * along).SquaredLength() <= distance * distance;
}

// Interpolates the boxes of a recorded body between this frame and the one before or after it.
std::vector<PlacedBox> PlaceBoxes(const FrameRecord& inFrame, const BodyRecord& inBody, double inServerFrame)
{
	const std::span<const BoxRecord> boxes = std::span(inFrame.Boxes).subspan(inBody.FirstBox, inBody.BoxCount);
	std::vector<PlacedBox> placed(boxes.begin(), boxes.end());
	const double offset = inServerFrame - inFrame.Frame;
	const int neighbour = inFrame.Frame + (offset > 0.0 ? 1 : -1);
	const BodyRecord* next = FindRecord(*inBody.Body, neighbour);
	if (std::abs(offset) >= 1.0 || next == nullptr || next->BoxCount != inBody.BoxCount ||
	    Distance(next->Feet, inBody.Feet) > MAX_MOVEMENT)
	{
		return placed;
	}
	const auto factor = static_cast<float>(std::abs(offset));
	for (std::size_t i = 0; i < placed.size(); ++i)
	{
		const BoxRecord& box = FrameAt(neighbour).Boxes[next->FirstBox + i];
		placed[i].Center = Lerp(placed[i].Center, box.Center, factor);
		placed[i].Rotation = Lerp(placed[i].Rotation, box.Rotation, factor);
	}
	return placed;
}

} // namespace

void Hitbox::Set(BodyPart inPart, const Vector3& inCenter, const Vector3& inBoxSize)
{
	m_Part = inPart;
	m_Center = inCenter;
	m_BoxSize = inBoxSize;
}

void Hitbox::Describe(TypeDescription& outType)
{
	outType.Field("Part", &Hitbox::m_Part);
	outType.Field("Center", &Hitbox::m_Center);
	outType.Field("BoxSize", &Hitbox::m_BoxSize);
	outType.Field("Rotation", &Hitbox::m_Rotation);
}

Vector3 Hitbox::FindNearest(const Vector3& inPoint) const
{
	const SceneObject& bone = Holder();
	return NearestIn(
	    {bone.TransformPoint(m_Center), bone.Rotation() * m_Rotation, Scale(m_BoxSize, bone.WorldScale()) * 0.5f},
	    inPoint);
}

void HitboxBody::SetHitboxes(const std::vector<Hitbox*>& inHitboxes)
{
	m_Hitboxes.assign(inHitboxes.begin(), inHitboxes.end());
}

void HitboxBody::HandleEnabled()
{
	LivingBodies().push_back(this);
}

void HitboxBody::HandleDisabled()
{
	std::erase(LivingBodies(), this);
}

void HitboxBody::Describe(TypeDescription& outType)
{
	outType.Field("Hitboxes", &HitboxBody::m_Hitboxes);
}

const std::vector<HitboxHit>& HitboxHistory::CastRay(const Vector3& inOrigin, const Vector3& inDirection,
                                                     double inServerFrame)
{
	static std::vector<HitboxHit> hits;
	hits.clear();
	const Vector3 direction = inDirection.Normalized();
	const auto distance = [&](const FrameRecord& inRecord) {
		return inRecord.Frame < 0 ? std::numeric_limits<double>::max() : std::abs(inRecord.Frame - inServerFrame);
	};
	const FrameRecord& nearest =
	    *std::min_element(g_Frames.begin(), g_Frames.end(), [&](const FrameRecord& inA, const FrameRecord& inB) {
		    return distance(inA) < distance(inB);
	    });
	for (const BodyRecord& body : nearest.Bodies)
	{
		if (!body.Body || !body.Body->IsRunning() || !PassesNear(body, inOrigin, direction))
		{
			continue;
		}
		const std::vector<PlacedBox> boxes = PlaceBoxes(nearest, body, inServerFrame);
		for (std::size_t i = 0; i < boxes.size(); ++i)
		{
			const std::optional<float> enter = HitBox(boxes[i], inOrigin, direction);
			const Ref<Hitbox>& box = nearest.Boxes[body.FirstBox + i].Box;
			if (enter && box)
			{
				hits.push_back({body.Body.Get(), box.Get(), *enter});
			}
		}
	}
	return hits;
}

std::optional<Vector3> HitboxHistory::FindBody(const HitboxBody& inBody, int inServerFrame)
{
	const BodyRecord* body = FindRecord(inBody, inServerFrame);
	return body != nullptr ? std::optional(body->Feet) : std::nullopt;
}

std::optional<Vector3> HitboxHistory::FindPosition(const HitboxBody& inBody, Hitbox::BodyPart inPart, int inServerFrame)
{
	for (const BoxRecord& box : BoxesOf(inBody, inServerFrame))
	{
		if (box.Box && box.Box->Part() == inPart)
		{
			return box.Center;
		}
	}
	return std::nullopt;
}

std::optional<Vector3> HitboxHistory::FindNearest(const HitboxBody& inBody, const Vector3& inPoint, int inServerFrame)
{
	std::optional<Vector3> nearest;
	for (const BoxRecord& box : BoxesOf(inBody, inServerFrame))
	{
		const Vector3 point = NearestIn(box, inPoint);
		if (!nearest || Distance(point, inPoint) < Distance(*nearest, inPoint))
		{
			nearest = point;
		}
	}
	return nearest;
}

void HitboxHistory::Record(int inServerFrame)
{
	FrameRecord& record = g_Frames[static_cast<std::size_t>(inServerFrame) % g_Frames.size()];
	if (record.Frame == inServerFrame)
	{
		return;
	}
	record.Frame = inServerFrame;
	record.Bodies.clear();
	record.Boxes.clear();
	for (HitboxBody* body : LivingBodies())
	{
		RecordBody(*body, record);
	}
}

void HitboxHistory::Clear()
{
	g_Frames = {};
}

} // namespace engine
