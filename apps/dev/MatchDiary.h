#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

#include <map>
#include <set>
#include <string>

class SpeechSoundSource;

namespace engine
{
struct SoundEvent;
}

// Logs what the player sees, hears and can press, one line per change, so that a test can check it against the rules:
// "Diary RoundOne 60 says Marlow/OneMinLeft_1". The number is the time left on the match clock, in seconds.
class MatchDiary final : public engine::Component
{
public:
	void HandleStarted() override;

private:
	engine::Task Write();
	void NoteScreens();
	void NoteLabels();
	void NoteVoices();
	void NoteMusic();
	void NoteView();
	void NoteMovement();
	void NoteButtons();
	void NoteDrills();
	void NoteSound(const engine::SoundEvent& inEvent);
	// Writes a line only if the text of this kind has changed.
	void NoteChange(const std::string& inKind, const std::string& inText);

	std::map<std::string, std::string> m_Last; // by kind
	std::set<std::string> m_Screens;
	std::map<SpeechSoundSource*, std::string> m_Voices; // current voice line of each source
	std::set<std::string> m_Buttons;                    // of the last frame
};
