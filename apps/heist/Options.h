#pragma once

#include <limits>
#include <map>
#include <optional>
#include <string>

namespace engine
{
struct WindowOptions;
}
namespace Settings
{
enum class BasicVideoQuality;
}
namespace WeaponDefs
{
enum class WeaponID : int;
}

// The words behind the program's name: options as "--port 7777" or "--headless". A mistake ends the program with a
// line that says what is wrong.
class Options
{
public:
	Options(int inCount, char** inArguments);

	bool Has(const std::string& inName) const { return m_Values.contains(inName); }
	std::string Text(const std::string& inName, const std::string& inDefault = {}) const;
	double Number(const std::string& inName, double inDefault, double inMin = 0.0,
	              double inMax = std::numeric_limits<int>::max()) const;
	// Of the match's server.
	int Port() const;
	// How many times as fast as the clock.
	double Speed() const;
	// What everybody carries, as `WeaponID` names it. None without the option.
	std::optional<WeaponDefs::WeaponID> Gun() const;
	// Of the pictures. None without the option.
	std::optional<Settings::BasicVideoQuality> Quality() const;

	// Whether somebody cares how large the window or the pictures are.
	bool HasSize() const { return Has("width") || Has("height"); }
	// As large as that. One side alone brings the other one, in the shape of most displays.
	engine::WindowOptions Window() const;

	// Ends the program when an option stands there that nobody knows.
	void RejectUnknownOptions(std::initializer_list<const char*> inKnown) const;

private:
	std::map<std::string, std::string> m_Values;
};

// From the environment; empty when it is not there. Never an option: everybody on the machine can read those.
std::string Secret(const char* inVariable);

[[noreturn]] void EndWithUsage(const std::string& inProblem);
