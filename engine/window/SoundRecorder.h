#pragma once

#include "engine/audio/AudioDevice.h"
#include "engine/window/OpenAlDevice.h"

#include <fstream>
#include <map>
#include <string>

namespace engine
{

struct SoundEvent;

// Records the sound output instead of playing it: one file for each folder of sounds, so that each kind can be heard
// and measured by itself. Together they are the complete mix. FOLDER/sounds.csv lists when sounds start and end.
class SoundRecorder final : public AudioDevice
{
public:
	static constexpr int FREQUENCY = 44100;

	explicit SoundRecorder(std::string inFolder);
	~SoundRecorder() override;

	Voice Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
	            float inDelaySeconds) override;
	bool Update(Voice inVoice, const VoiceSettings& inSettings) override;
	void Seek(Voice inVoice, float inSecond) override;
	void SetPaused(Voice inVoice, bool inIsPaused) override;
	void Stop(Voice inVoice) override;
	// The audio clock, which the recording follows, is paused as well.
	void SetAllPaused(bool) override {}

private:
	struct Track
	{
		std::shared_ptr<SoundContext> Context;
		std::unique_ptr<OpenAlDevice> Device;
		std::ofstream File;
	};
	struct Playing
	{
		OpenAlDevice* Device;
		Voice Inner;
	};

	void Note(const SoundEvent& inEvent);
	Track* TrackOf(const AudioClip& inClip);
	// Records everything until now. Call it before anything changes.
	void CatchUp();

	std::string m_Folder;
	std::map<std::string, Track> m_Tracks;
	std::map<Voice, Playing> m_Voices;
	Voice m_LastVoice = 0;
	std::ofstream m_List;
	double m_Begin;
	int m_Written = 0; // samples per channel
};

} // namespace engine
