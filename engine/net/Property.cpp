#include "engine/net/Property.h"

#include "engine/net/BitStream.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>

namespace engine
{

namespace
{

float PackFactor(float inStep)
{
	// All peers must use the same factors. The one for 0.001 is slightly below 1000, which shifts the values by a step:
	// 0 arrives as -0.001 if the range begins at -1.
	constexpr std::pair<float, float> FACTORS[] = {{0.1f, 10.0f},    {0.04f, 25.0f},   {0.01f, 100.0f},
	                                               {0.005f, 200.0f}, {0.002f, 500.0f}, {0.001f, 999.9998779296875f}};
	for (const auto& [step, factor] : FACTORS)
	{
		if (step == inStep)
		{
			return factor;
		}
	}
	return 1.0f / inStep;
}

Property Make(std::string inName, PropertyKind inKind)
{
	Property property;
	property.Name = std::move(inName);
	property.Kind = inKind;
	return property;
}

} // namespace

FloatCompression FloatCompression::NotSent()
{
	FloatCompression compression;
	compression.Bits = 0;
	return compression;
}

FloatCompression FloatCompression::Range(float inMin, float inMax, float inStep)
{
	FloatCompression compression;
	const double steps = std::round((static_cast<double>(inMax) - inMin) / static_cast<double>(inStep));
	compression.Bits = static_cast<int>(std::bit_width(static_cast<std::uint32_t>(steps)));
	compression.Shift = -inMin;
	compression.Pack = PackFactor(inStep);
	compression.Read = inStep;
	compression.Min = inMin;
	compression.Max = inMax;
	return compression;
}

float FloatCompression::FromWireWithoutRange(std::uint32_t inBits) const
{
	const float value = Bits == 0 ? 0.0f : std::bit_cast<float>(inBits);
	if (!std::isfinite(value))
	{
		throw PacketError("a number is NaN or infinite");
	}
	return value;
}

Property Property::Integer(std::string inName)
{
	return Make(std::move(inName), PropertyKind::Integer);
}

Property Property::Integer(std::string inName, int inMin, int inMax)
{
	Property property = Integer(std::move(inName));
	property.Min = inMin;
	property.Max = inMax;
	property.Bits =
	    static_cast<int>(std::bit_width(static_cast<std::uint32_t>(inMax) - static_cast<std::uint32_t>(inMin)));
	property.Shift = -inMin;
	return property;
}

Property Property::Float(std::string inName, const FloatCompression& inCompression)
{
	Property property = Make(std::move(inName), PropertyKind::Float);
	property.Axes[0] = inCompression;
	return property;
}

Property Property::Float(std::string inName, float inMin, float inMax, float inStep)
{
	return Float(std::move(inName), FloatCompression::Range(inMin, inMax, inStep));
}

Property Property::Bool(std::string inName)
{
	return Make(std::move(inName), PropertyKind::Bool);
}

Property Property::String(std::string inName, TextEncoding inEncoding)
{
	Property property = Make(std::move(inName), PropertyKind::String);
	property.Encoding = inEncoding;
	return property;
}

Property Property::Vector(std::string inName, const FloatCompression& inEachAxis)
{
	return Vector(std::move(inName), inEachAxis, inEachAxis, inEachAxis);
}

Property Property::Vector(std::string inName, float inMin, float inMax, float inStep)
{
	return Vector(std::move(inName), FloatCompression::Range(inMin, inMax, inStep));
}

Property Property::Vector(std::string inName, const FloatCompression& inX, const FloatCompression& inY,
                          const FloatCompression& inZ)
{
	Property property = Make(std::move(inName), PropertyKind::Vector);
	property.Axes = {inX, inY, inZ};
	return property;
}

Property Property::Quaternion(std::string inName, const FloatCompression& inComponent)
{
	Property property = Make(std::move(inName), PropertyKind::Quaternion);
	property.Component = inComponent;
	return property;
}

Property Property::Transform(std::string inName, const FloatCompression& inAxis, const FloatCompression& inComponent)
{
	Property property = Make(std::move(inName), PropertyKind::Transform);
	property.Axes = {inAxis, inAxis, inAxis};
	property.Component = inComponent;
	return property;
}

Property Property::Entity(std::string inName)
{
	return Make(std::move(inName), PropertyKind::Entity);
}

Property Property::Token(std::string inName)
{
	return Make(std::move(inName), PropertyKind::Token);
}

Property Property::Guid(std::string inName)
{
	return Make(std::move(inName), PropertyKind::Guid);
}

Property& Property::To(engine::Receivers inReceivers)
{
	Receivers = inReceivers;
	return *this;
}

Property& Property::WithPriority(int inPriority)
{
	Priority = std::clamp(inPriority, 1, 100);
	return *this;
}

Property& Property::Interpolated(float inSnap)
{
	IsInterpolated = true;
	Snap = inSnap;
	return *this;
}

Property& Property::Angle()
{
	IsAngle = true;
	return *this;
}

Property& Property::AnimatorParameter()
{
	IsAnimatorParameter = true;
	return *this;
}

Property& Property::AllowAnyEntity()
{
	AllowsAnyEntity = true;
	return *this;
}

Property& Property::Secret()
{
	IsSecret = true;
	return *this;
}

int Property::SlotCount() const
{
	return Kind == PropertyKind::Transform ? 3 : IsInterpolated ? 2 : 1;
}

int Property::DeclaredBits() const
{
	const int axes = Axes[0].Bits + Axes[1].Bits + Axes[2].Bits;
	switch (Kind)
	{
	case PropertyKind::Integer:
		return Bits;
	case PropertyKind::Float:
		return Axes[0].Bits;
	case PropertyKind::Bool:
		return 1;
	case PropertyKind::Vector:
		return axes;
	case PropertyKind::Quaternion:
		return 4 * Component.Bits;
	case PropertyKind::Transform:
		return axes + 4 * Component.Bits;
	case PropertyKind::Entity:
		return 32;
	case PropertyKind::Guid:
		return 128;
	case PropertyKind::String:
	case PropertyKind::Token:
		break;
	}
	return 0;
}

} // namespace engine
