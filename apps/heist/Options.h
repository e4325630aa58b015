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

// Command-line options, such as "--port 7777" or "--headless". An invalid one ends the program with an error message.
class Options
{
public:
	Options(int inCount, char** inArguments);

	bool Has(const std::string& inName) const { return m_Values.contains(inName); }
	std::string Text(const std::string& inName, const std::string& inDefault = {}) const;
	double Number(const std::string& inName, double inDefault, double inMin = 0.0,
	              double inMax = std::numeric_limits<int>::max()) const;
	// Port of the match server.
	int Port() const;
	// Speed of the game time: 1 is real time.
	double Speed() const;
	// Weapon that all players and bots carry, by its name in `WeaponID`. Returns std::nullopt without the option.
	std::optional<WeaponDefs::WeaponID> Gun() const;
	// Graphics quality. Returns std::nullopt without the option.
	std::optional<Settings::BasicVideoQuality> Quality() const;

	// Whether the size of the window or the screenshots is given.
	bool HasSize() const { return Has("width") || Has("height"); }
	// Uses the given size. If only one side is given, the other one follows from the aspect ratio 16:9.
	engine::WindowOptions Window() const;

	// Ends the program if any other option is given.
	void RejectUnknownOptions(std::initializer_list<const char*> inKnown) const;

private:
	std::map<std::string, std::string> m_Values;
};

// Returns an environment variable, or an empty string. Secrets are never options, because all users of the machine can
// read those.
std::string Secret(const char* inVariable);

[[noreturn]] void EndWithUsage(const std::string& inProblem);
