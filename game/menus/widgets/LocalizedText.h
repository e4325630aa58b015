#pragma once

#include "engine/core/Component.h"

#include <string>

// Gives the label beside it a text of the game in the player's language, and again when he chooses another one.
class LocalizedText final : public engine::Component
{
public:
	void HandleStarted() override;
	void HandleEnabled() override;

	void SetKey(std::string inString);
	void Localize();
	void OnLocalize() { Localize(); }

	static void Describe(engine::TypeDescription& outType);

private:
	std::string Key;
	bool ToUpper = false; // but for prefix and suffix
	std::string m_Prefix;
	std::string m_Suffix;
	bool m_Started = false;
};
