#pragma once

namespace Settings
{

enum class FeatureMode
{
	All = 0,
	MuzzleOff = 1,
	Two = 2,
	Three = 3,
	Four = 4,
	Five = 5
};

// Disables expensive effects for tests. Not part of the settings file.
class FeatureModeSettings
{
public:
	static FeatureMode Mode() { return s_Mode; }
	static void SetMode(FeatureMode inMode) { s_Mode = inMode; }

private:
	static inline FeatureMode s_Mode = FeatureMode::All;
};

} // namespace Settings
