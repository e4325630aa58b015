#include "engine/net/Replica.h"

#include "engine/animation/Animator.h"
#include "engine/core/SceneObject.h"
#include "engine/maths/Scalar.h"

#include <algorithm>
#include <array>

namespace engine
{

namespace
{

Vector3 ToVector(const NetValue& inValue)
{
	return {inValue.Numbers[0], inValue.Numbers[1], inValue.Numbers[2]};
}

Quaternion ToQuaternion(const NetValue& inValue)
{
	return {inValue.Numbers[0], inValue.Numbers[1], inValue.Numbers[2], inValue.Numbers[3]};
}

NetValue ToValue(const Vector3& inVector)
{
	return {{inVector.X, inVector.Y, inVector.Z, 0.0f}, 0, nullptr};
}

NetValue ToValue(const Quaternion& inRotation)
{
	return {{inRotation.X, inRotation.Y, inRotation.Z, inRotation.W}, 0, nullptr};
}

NetValue BlendVector(const Property& inProperty, const NetValue& inFrom, const NetValue& inTo, float inFactor)
{
	const Vector3 from = ToVector(inFrom);
	const Vector3 to = ToVector(inTo);
	const bool hasJumped = (to - from).SquaredLength() > inProperty.Snap * inProperty.Snap;
	return hasJumped ? inTo : ToValue(Lerp(from, to, inFactor));
}

std::array<NetValue, 2> Blend(const Property& inProperty, const std::array<NetValue, 2>& inFrom,
                              const std::array<NetValue, 2>& inTo, float inFactor)
{
	switch (inProperty.Kind)
	{
	case PropertyKind::Float:
	{
		const float from = inFrom[0].Numbers[0];
		const float to = inTo[0].Numbers[0];
		const float shown = inProperty.IsAngle ? LerpAngle(from, to, inFactor) : Lerp(from, to, inFactor);
		return {NetValue{{shown}, 0, nullptr}, {}};
	}
	case PropertyKind::Vector:
		return {BlendVector(inProperty, inFrom[0], inTo[0], inFactor), {}};
	case PropertyKind::Quaternion:
		return {ToValue(Lerp(ToQuaternion(inFrom[0]), ToQuaternion(inTo[0]), inFactor)), {}};
	case PropertyKind::Transform:
		return {BlendVector(inProperty, inFrom[0], inTo[0], inFactor),
		        ToValue(Lerp(ToQuaternion(inFrom[1]), ToQuaternion(inTo[1]), inFactor))};
	default:
		return inFrom;
	}
}

} // namespace

Replica::Replica(NetState& outState)
    : m_State(outState), m_Values(outState.Type().Properties().size()), m_ChangedAt(m_Values.size())
{
	for (const Property& property : Type().Properties())
	{
		m_Values[static_cast<std::size_t>(property.Index)] = WireValue::FromSlots(property, Slots(property));
		if (IsDelayed(property))
		{
			m_Tracks.push_back({&property, {}});
		}
		if (property.Kind == PropertyKind::Transform)
		{
			m_Transforms.push_back(&property);
		}
		if (property.IsAnimatorParameter)
		{
			m_AnimatorParameters.emplace_back(&property, std::string_view(property.Name));
		}
	}
}

void Replica::Note(int inProperty, const WireValue& inValue, int inStep)
{
	m_Values[static_cast<std::size_t>(inProperty)] = inValue;
	m_ChangedAt[static_cast<std::size_t>(inProperty)] = inStep;
	m_LastChange = inStep;
	m_LastAnswer.Step = -1;
}

PropertySet Replica::ChangedAfter(int inStep) const
{
	if (m_LastAnswer.Step != inStep)
	{
		m_LastAnswer = {inStep, {}};
		for (std::size_t i = 0; i < m_ChangedAt.size(); ++i)
		{
			if (m_ChangedAt[i] > inStep)
			{
				m_LastAnswer.Changed[i] = true;
			}
		}
	}
	return m_LastAnswer.Changed;
}

void Replica::ReadTransforms(PropertySet& outChanged)
{
	for (const Property* property : m_Transforms)
	{
		const SceneObject* object = m_State.Transform(property->Index - Type().OwnProperties()).Object();
		if (object == nullptr)
		{
			continue;
		}
		NetValue* slots = Slots(*property);
		slots[0] = ToValue(object->Position());
		slots[1] = ToValue(object->Rotation());
		if (!(WireValue::FromSlots(*property, slots) == Value(property->Index)))
		{
			outChanged.set(static_cast<std::size_t>(property->Index));
		}
	}
}

// NetObject::SetQuaternion marks no smaller rotations than this, but those of a slow turn add up.
void Replica::FindSlowTurns(PropertySet& outChanged) const
{
	constexpr float MIN_DEGREES = 0.16f;
	for (const std::size_t index : Members(Type().Quaternions()))
	{
		const Property& property = Type().Properties()[index];
		const NetValue* slots = Slots(property);
		NetValue sent;
		Value(property.Index).ToSlots(property, &sent);
		if (Angle(ToQuaternion(sent).Normalized(), ToQuaternion(*slots).Normalized()) > MIN_DEGREES &&
		    !(WireValue::FromSlots(property, slots) == Value(property.Index)))
		{
			outChanged.set(index);
		}
	}
}

PropertySet Replica::Capture(int inStep)
{
	MirrorAnimator(true);
	PropertySet changed = m_State.Changed();
	ReadTransforms(changed);
	FindSlowTurns(changed);
	m_State.Changed().reset();
	for (const std::size_t index : Members(changed))
	{
		const Property& property = Type().Properties()[index];
		const WireValue value = WireValue::FromSlots(property, Slots(property));
		// A change too small for the encoding is not sent, except when the property is set for the first time.
		if (!(value == Value(property.Index)) || ChangedAt(property.Index) == 0)
		{
			Note(property.Index, value, inStep);
		}
	}
	return changed;
}

void Replica::MirrorAnimator(bool inIsOwn)
{
	Animator* animator = m_State.BoundAnimator();
	if (animator == nullptr)
	{
		return;
	}
	for (const auto& [property, id] : m_AnimatorParameters)
	{
		const int own = property->Index - Type().OwnProperties();
		switch (property->Kind)
		{
		case PropertyKind::Float:
			inIsOwn ? m_State.SetFloat(own, animator->GetFloat(id)) : animator->SetFloat(id, m_State.Float(own));
			break;
		case PropertyKind::Integer:
			inIsOwn ? m_State.SetInteger(own, animator->GetInteger(id))
			        : animator->SetInteger(id, m_State.Integer(own));
			break;
		default:
			inIsOwn ? m_State.SetBool(own, animator->GetBool(id)) : animator->SetBool(id, m_State.Bool(own));
			break;
		}
	}
}

Replica::Track* Replica::TrackOf(const Property& inProperty)
{
	const auto found = std::find_if(m_Tracks.begin(), m_Tracks.end(),
	                                [&](const Track& inTrack) { return inTrack.Property == &inProperty; });
	return found != m_Tracks.end() ? &*found : nullptr;
}

void Replica::AddSample(Track& outTrack, const WireValue& inValue, const Arrival& inArrival) const
{
	constexpr std::size_t MAX_SAMPLES = 64;
	std::deque<Sample>& samples = outTrack.Samples;
	if (inArrival.IsImmediate || samples.size() >= MAX_SAMPLES)
	{
		samples.clear();
	}
	if (!samples.empty() && samples.back().Frame < inArrival.PreviousFrame)
	{
		Sample still = samples.back();
		still.Frame = inArrival.PreviousFrame;
		samples.push_back(std::move(still));
	}
	Sample& sample = samples.emplace_back();
	sample.Frame = inArrival.Frame;
	inValue.ToSlots(*outTrack.Property, sample.Slots.data());
	outTrack.IsMoving = !inArrival.IsImmediate;
}

void Replica::Take(int inProperty, const WireValue& inValue, const Arrival& inArrival)
{
	const Property& property = Type().Properties()[static_cast<std::size_t>(inProperty)];
	Track* track = TrackOf(property);
	if (track == nullptr || inArrival.IsImmediate)
	{
		inValue.ToSlots(property, Slots(property));
		PlaceTransform(property);
	}
	if (track != nullptr)
	{
		AddSample(*track, inValue, inArrival);
	}
	Note(inProperty, inValue, inArrival.Step);
}

bool Replica::ShowAt(Track& outTrack, double inFrame)
{
	std::deque<Sample>& samples = outTrack.Samples;
	while (samples.size() > 1 && samples[1].Frame <= inFrame)
	{
		samples.pop_front();
	}
	outTrack.IsMoving = samples.size() > 1 || samples.front().Frame > inFrame;
	std::array<NetValue, 2> shown = samples.front().Slots;
	if (samples.size() > 1 && samples[0].Frame < inFrame)
	{
		const double factor = (inFrame - samples[0].Frame) / (samples[1].Frame - samples[0].Frame);
		shown = Blend(*outTrack.Property, samples[0].Slots, samples[1].Slots, static_cast<float>(factor));
	}
	NetValue* slots = Slots(*outTrack.Property);
	const bool hasRotation = outTrack.Property->Kind == PropertyKind::Transform;
	const bool isDifferent = slots[0].Numbers != shown[0].Numbers || slots[0].Integer != shown[0].Integer ||
	                         (hasRotation && slots[1].Numbers != shown[1].Numbers);
	slots[0] = shown[0];
	if (hasRotation)
	{
		slots[1] = shown[1];
	}
	return isDifferent;
}

PropertySet Replica::Show(double inFrame)
{
	PropertySet different;
	for (Track& track : m_Tracks)
	{
		if (track.IsMoving && ShowAt(track, inFrame))
		{
			different.set(static_cast<std::size_t>(track.Property->Index));
			PlaceTransform(*track.Property);
		}
	}
	return different;
}

void Replica::PlaceTransform(const Property& inProperty) const
{
	if (inProperty.Kind != PropertyKind::Transform)
	{
		return;
	}
	if (SceneObject* object = m_State.Transform(inProperty.Index - Type().OwnProperties()).Object())
	{
		const NetValue* slots = Slots(inProperty);
		object->SetPose(ToVector(slots[0]), ToQuaternion(slots[1]).Normalized());
	}
}

} // namespace engine
