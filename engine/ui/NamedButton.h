#pragma once

#include "engine/ui/Selectable.h"

#include <string>

namespace engine
{

// A button that reports its name and its game events to the UiManager. Does nothing while clicks are disabled.
class NamedButton final : public Button
{
public:
	const std::string& ButtonName() const; // the object's name if not set

	static void Describe(TypeDescription& outType);

protected:
	void Press() override;

private:
	std::string m_ButtonName;
	std::vector<std::string> m_GameEvents;
	std::string m_Sound;
};

} // namespace engine
