#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <limits>
#include <string>

namespace engine
{

// How one float travels: as the number of whole steps above the lowest value, cut toward zero, in single precision.
struct FloatCompression
{
	int Bits = 32; // 32: the float as it is. 0: nothing is sent and 0 arrives
	float Shift = 0.0f;
	float Pack = 1.0f; // steps per unit, for the writer
	float Read = 1.0f; // the length of a step, for the reader
	// What setters and readers keep it in.
	float Min = std::numeric_limits<float>::lowest();
	float Max = std::numeric_limits<float>::max();

	static FloatCompression Full() { return {}; }
	static FloatCompression NotSent();
	// As many bits as the steps between the ends need. A step of 0.001 has the pack factor 999.9998779296875.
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
		// Also turns what is no number into the lowest.
		return steps > 0.0f ? static_cast<std::uint32_t>(std::min(steps, most)) : 0;
	}
	// Throws a PacketError for what is no number.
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

// Who gets a property of a state; its owner writes it and gets nothing.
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
	// World space; each axis of the position, each component of the rotation.
	static Property Transform(std::string inName, const FloatCompression& inAxis, const FloatCompression& inComponent);
	static Property Entity(std::string inName);
	static Property Token(std::string inName);
	static Property Guid(std::string inName);

	Property& To(engine::Receivers inReceivers);
	Property& WithPriority(int inPriority); // kept in 1 to 100
	// Other peers than the owner see it move evenly between the received values, a little in the past. A vector or
	// position that jumps farther than the snap value is shown at its new place at once.
	Property& Interpolated(float inSnap);
	Property& Angle(); // interpolated along the short way round 360 degrees
	// Mirrors the animator parameter of the same name: the owner reads it, the others write it.
	Property& AnimatorParameter();
	// Entity references in events of clients must name an entity that the sender controls or owns. This one need not:
	// whom a knife hit, for instance.
	Property& AllowAnyEntity();
	// Left out where the values are written as text, as logs do.
	Property& Secret();

	// Slots that its value takes in an instance: 1, 2 when interpolated, 3 for a transform.
	int SlotCount() const;
	// What it counts in the budget of a packet.
	int DeclaredBits() const;

	// What every packet asks for stands first, so that it shares the processor's cache lines.
	PropertyKind Kind = PropertyKind::Integer;
	TextEncoding Encoding = TextEncoding::Ascii;
	int Priority = 1;
	// Filled in when its type is built: its number and its first slot in the whole instance.
	int Index = 0;
	int FirstSlot = 0;

	// Float: the first. Vector and position: x, y, z.
	std::array<FloatCompression, 3> Axes;
	// Quaternion and rotation: each component. Setters do not clamp it.
	FloatCompression Component;
	// Integer. The range costs no bits on the wire: all 32 travel.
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

	// Filled in with its number.
	int ObjectIndex = 0; // which nested object holds it; 0: the instance itself
	int ArrayIndex = -1; // of that object, when it stands in an array
	std::string Path;    // "Health", or "Players[].Name" in a nested object
};

} // namespace engine
