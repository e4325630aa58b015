#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <limits>
#include <string>

namespace engine
{

// Quantization of a float: the number of whole steps above the minimum, rounded toward zero, in single precision.
struct FloatCompression
{
	int Bits = 32; // 32: unchanged; 0: not sent, arrives as 0
	float Shift = 0.0f;
	float Pack = 1.0f; // steps per unit, for the sender
	float Read = 1.0f; // length of a step, for the receiver
	// Setters and readers clamp to this range.
	float Min = std::numeric_limits<float>::lowest();
	float Max = std::numeric_limits<float>::max();

	static FloatCompression Full() { return {}; }
	static FloatCompression NotSent();
	// Uses as many bits as the number of steps needs. A step of 0.001 has the pack factor 999.9998779296875.
	static FloatCompression Range(float inMin, float inMax, float inStep);

	bool HasRange() const { return Bits > 0 && Bits < 32; }
	float Clamp(float inValue) const { return HasRange() ? std::clamp(inValue, Min, Max) : inValue; }
	std::uint32_t ToWire(float inValue) const
	{
		if (Bits == 32)
		{
			return std::bit_cast<std::uint32_t>(inValue);
		}
		const float steps = (inValue + Shift) * Pack;
		const auto most = static_cast<float>((1u << Bits) - 1);
		// Also turns NaN into the minimum.
		return steps > 0.0f ? static_cast<std::uint32_t>(std::min(steps, most)) : 0;
	}
	// Throws a PacketError for NaN and infinity.
	float FromWire(std::uint32_t inBits) const
	{
		return HasRange() ? Clamp(static_cast<float>(inBits) * Read - Shift) : FromWireWithoutRange(inBits);
	}

private:
	float FromWireWithoutRange(std::uint32_t inBits) const;
};

enum class PropertyKind : std::uint8_t
{
	Integer,
	Float,
	Bool,
	String,
	Vector,
	Quaternion,
	Transform,
	Entity,
	Token,
	Guid
};

enum class TextEncoding : std::uint8_t
{
	Ascii,
	Utf8
};

// Interest management: who receives a property of a state. The owner writes it and receives nothing.
enum class Receivers : std::uint32_t
{
	Everyone = 0xC0000000,
	ProxiesOnly = 0x40000000, // all but the entity's controller
	ControllerOnly = 0x80000000
};

// One field of a state, network object, command or event: a row of the table that describes its type.
//
//     Property::Float("Yaw", -360, 360, 0.01f).Angle().Interpolated(10).WithPriority(2)
//     Property::Integer("WeaponID", 0, 127).To(Receivers::ProxiesOnly)
//     Property::Entity("Target").AllowAnyEntity()
struct Property
{
	static Property Integer(std::string inName); // any 32 bits
	static Property Integer(std::string inName, int inMin, int inMax);
	static Property Float(std::string inName, const FloatCompression& inCompression = {});
	static Property Float(std::string inName, float inMin, float inMax, float inStep);
	static Property Bool(std::string inName);
	static Property String(std::string inName, TextEncoding inEncoding);
	static Property Vector(std::string inName, const FloatCompression& inEachAxis = {});
	static Property Vector(std::string inName, float inMin, float inMax, float inStep);
	static Property Vector(std::string inName, const FloatCompression& inX, const FloatCompression& inY,
	                       const FloatCompression& inZ);
	static Property Quaternion(std::string inName, const FloatCompression& inComponent = {});
	// In world space. inAxis is for each axis of the position, inComponent for each component of the rotation.
	static Property Transform(std::string inName, const FloatCompression& inAxis, const FloatCompression& inComponent);
	static Property Entity(std::string inName);
	static Property Token(std::string inName);
	static Property Guid(std::string inName);

	Property& To(engine::Receivers inReceivers);
	Property& WithPriority(int inPriority); // clamped to 1 to 100
	// Snapshot interpolation: clients display it moving evenly between the received values, a little in the past. A
	// vector or position that jumps farther than inSnap is displayed at its new value immediately.
	Property& Interpolated(float inSnap);
	Property& Angle(); // interpolated along the shorter way around 360 degrees
	// Bound to the animator parameter of the same name: the owner reads it, the other peers set it.
	Property& AnimatorParameter();
	// By default, entity references in a client's event must name an entity that the client controls or owns. This one
	// may name any, for example the victim of a knife.
	Property& AllowAnyEntity();
	// Omitted from ToString, and so from logs.
	Property& Secret();

	// Slots that its value uses in an instance: 1, 2 if interpolated, 3 for a transform.
	int SlotCount() const;
	// Its size as it counts for NetType::PACKET_BITS.
	int DeclaredBits() const;

	// Fields that every packet needs come first, so that they share cache lines.
	PropertyKind Kind = PropertyKind::Integer;
	TextEncoding Encoding = TextEncoding::Ascii;
	int Priority = 1;
	// Set when its type is built: its index and its first slot in the whole instance.
	int Index = 0;
	int FirstSlot = 0;

	// Float: only the first. Vector and position: x, y, z.
	std::array<FloatCompression, 3> Axes;
	// Quaternion and rotation: for each component. Setters do not clamp them.
	FloatCompression Component;
	// Integer. The range saves no bandwidth: all 32 bits are sent.
	int Min = std::numeric_limits<int>::min();
	int Max = std::numeric_limits<int>::max();
	int Bits = 32;
	int Shift = 0;

	engine::Receivers Receivers = Receivers::Everyone;
	bool IsAngle = false;
	bool IsInterpolated = false;
	float Snap = 0.0f;
	bool IsAnimatorParameter = false;
	bool AllowsAnyEntity = false;
	bool IsSecret = false;
	std::string Name;

	// Set together with its index.
	int ObjectIndex = 0; // nested object that contains it; 0: the instance
	int ArrayIndex = -1; // index of the nested object in its array
	std::string Path;    // "Health", or "Players[].Name" in a nested object
};

} // namespace engine
