#pragma once

#include "engine/core/Component.h"

#include <string>

// Localises the label on the same object, and updates it when the language changes.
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
	bool ToUpper = false; // except prefix and suffix
	std::string m_Prefix;
	std::string m_Suffix;
	bool m_Started = false;
};
