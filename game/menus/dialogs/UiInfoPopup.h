#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

// Help button: shows an explanation when pressed.
class UiInfoPopup final : public engine::Component
{
public:
	static constexpr const char* TemplateName = "Info Notification";

	void ShowInfoPopup();

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<std::string> InfoTextID; // text keys, one per paragraph
};
