#include "engine/core/Fields.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <system_error>

namespace engine
{

namespace
{

// Reads exactly `Count` numbers, separated by blanks or commas.
template <std::size_t Count>
std::array<float, Count> ReadNumbers(const ValueSource& inSource)
{
	std::array<float, Count> numbers{};
	const std::string text = inSource.Text();
	const char* place = text.c_str();
	for (float& number : numbers)
	{
		place += std::strspn(place, ", \t\r\n");
		char* end = nullptr;
		number = std::strtof(place, &end);
		if (end == place)
		{
			inSource.Fail("'" + text + "' does not hold " + std::to_string(Count) + " numbers");
		}
		place = end;
	}
	if (place[std::strspn(place, " \t\r\n")] != '\0')
	{
		inSource.Fail("'" + text + "' holds more than " + std::to_string(Count) + " numbers");
	}
	return numbers;
}

} // namespace

void ReadValue(const ValueSource& inSource, bool& outValue)
{
	const std::string text = inSource.Text();
	if (text != "true" && text != "false")
	{
		inSource.Fail("'" + text + "' is neither true nor false");
	}
	outValue = text == "true";
}

void ReadValue(const ValueSource& inSource, int& outValue)
{
	const std::string text = inSource.Text();
	const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), outValue);
	if (error != std::errc() || end != text.data() + text.size())
	{
		inSource.Fail("'" + text + "' is not a whole number");
	}
}

void ReadValue(const ValueSource& inSource, float& outValue)
{
	outValue = ReadNumbers<1>(inSource)[0];
}

void ReadValue(const ValueSource& inSource, double& outValue)
{
	const std::string text = inSource.Text();
	char* end = nullptr;
	outValue = std::strtod(text.c_str(), &end);
	if (end == text.c_str() || *end != '\0')
	{
		inSource.Fail("'" + text + "' is not a number");
	}
}

void ReadValue(const ValueSource& inSource, std::string& outValue)
{
	outValue = inSource.Text();
}

void ReadValue(const ValueSource& inSource, Vector2& outValue)
{
	const std::array<float, 2> numbers = ReadNumbers<2>(inSource);
	outValue = {numbers[0], numbers[1]};
}

void ReadValue(const ValueSource& inSource, Vector3& outValue)
{
	const std::array<float, 3> numbers = ReadNumbers<3>(inSource);
	outValue = {numbers[0], numbers[1], numbers[2]};
}

void ReadValue(const ValueSource& inSource, Quaternion& outValue)
{
	Vector3 degrees;
	ReadValue(inSource, degrees);
	outValue = Quaternion::FromEuler(degrees);
}

void ReadValue(const ValueSource& inSource, Rect& outValue)
{
	const std::array<float, 4> numbers = ReadNumbers<4>(inSource);
	outValue = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

void ReadValue(const ValueSource& inSource, Color& outValue)
{
	const std::string text = inSource.Text();
	if (!text.starts_with('#'))
	{
		const std::array<float, 4> numbers = ReadNumbers<4>(inSource);
		outValue = {numbers[0], numbers[1], numbers[2], numbers[3]};
		return;
	}
	const std::string digits = text.size() == 7 ? text.substr(1) + "ff" : text.substr(1);
	unsigned int packed = 0;
	const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), packed, 16);
	if (digits.size() != 8 || error != std::errc() || end != digits.data() + digits.size())
	{
		inSource.Fail("'" + text + "' is not a colour");
	}
	const auto channel = [packed](int inShift) { return static_cast<float>((packed >> inShift) & 0xffu) / 255.0f; };
	outValue = {channel(24), channel(16), channel(8), channel(0)};
}

void ReadValue(const ValueSource& inSource, Curve& outValue)
{
	const std::string text = inSource.Text();
	std::vector<Curve::Key> keys;
	const char* place = text.c_str();
	while (*place != '\0')
	{
		Curve::Key key;
		int length = 0;
		if (std::sscanf(place, "%f %f %n", &key.Time, &key.Value, &length) != 2 ||
		    (!keys.empty() && key.Time < keys.back().Time))
		{
			inSource.Fail("'" + text + "' is not a curve: time and value of each key, in order, with commas between");
		}
		keys.push_back(key);
		place += length;
		place += *place == ',' ? 1 : 0;
	}
	outValue = Curve(std::move(keys));
}

void ReadValue(const ValueSource& inSource, Ref<SceneObject>& outValue)
{
	outValue = inSource.Object();
}

void ReadValue(const ValueSource& inSource, Ref<Component>& outValue)
{
	const std::unique_ptr<ValueSource> object = inSource.Member("Object");
	const std::unique_ptr<ValueSource> name = inSource.Member("Component");
	if (object == nullptr || name == nullptr)
	{
		inSource.Fail("a component reference needs 'Object' and 'Component'");
	}
	const SceneObject* holder = object->Object();
	outValue = nullptr;
	for (Component* component : holder != nullptr ? holder->Components() : std::vector<Component*>())
	{
		if (component->TypeName() == name->Text())
		{
			outValue = component;
			return;
		}
	}
	name->Fail("the object has no " + name->Text());
}

} // namespace engine
