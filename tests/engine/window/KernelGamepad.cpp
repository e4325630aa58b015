#include "tests/engine/window/KernelGamepad.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cerrno>
#include <cstdarg>
#include <cstring>
#include <stdexcept>

#include <fcntl.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace
{

const KernelGamepad* s_Gamepad = nullptr;

std::vector<std::uint8_t> Bytes(const void* inData, std::size_t inSize)
{
	const auto* data = static_cast<const std::uint8_t*>(inData);
	return {data, data + inSize};
}

} // namespace

// Replaces the system's ioctl in the whole process, including SDL.
extern "C" int ioctl(int inFile, unsigned long inQuestion, ...) noexcept
{
	va_list values;
	va_start(values, inQuestion);
	void* answer = va_arg(values, void*);
	va_end(values);
	return s_Gamepad != nullptr && s_Gamepad->Has(inFile)
	           ? s_Gamepad->Answer(inQuestion, answer)
	           : static_cast<int>(syscall(SYS_ioctl, inFile, inQuestion, answer));
}

KernelGamepad::KernelGamepad(const char* inName, const input_id& inId, const GamepadLayout& inLayout)
{
	if (pipe2(m_Pipe.data(), O_NONBLOCK | O_CLOEXEC) != 0)
	{
		throw std::runtime_error("no pipe from the gamepad");
	}
	m_Answers[_IOC_NR(EVIOCGNAME(0))] = Bytes(inName, std::strlen(inName) + 1);
	m_Answers[_IOC_NR(EVIOCGID)] = Bytes(&inId, sizeof inId);
	const auto [from, to] = inLayout.SticksReach;
	for (const int axis : inLayout.Sticks)
	{
		AddAxis(axis, from, to, (from + to + 1) / 2);
	}
	for (const int trigger : inLayout.Triggers)
	{
		trigger < ABS_CNT ? AddAxis(trigger, 0, inLayout.TriggersReach, 0) : AddButton(trigger);
	}
	AddAxis(ABS_HAT0X, -1, 1, 0);
	AddAxis(ABS_HAT0Y, -1, 1, 0);
	std::for_each(inLayout.Buttons.begin(), inLayout.Buttons.end(), [this](int inButton) { AddButton(inButton); });
	std::for_each(inLayout.Others.begin(), inLayout.Others.end(), [this](int inButton) { AddButton(inButton); });
	s_Gamepad = this;
	setenv(SDL_HINT_JOYSTICK_DEVICE, ("/proc/self/fd/" + std::to_string(m_Pipe[0])).c_str(), 1);
}

KernelGamepad::~KernelGamepad()
{
	unsetenv(SDL_HINT_JOYSTICK_DEVICE);
	s_Gamepad = nullptr;
	close(m_Pipe[0]);
	close(m_Pipe[1]);
}

void KernelGamepad::Tell(int inType, int inNumber, int inValue) const
{
	std::array<input_event, 2> events{};
	events[0].type = static_cast<std::uint16_t>(inType);
	events[0].code = static_cast<std::uint16_t>(inNumber);
	events[0].value = inValue;
	if (write(m_Pipe[1], events.data(), sizeof events) != sizeof events)
	{
		throw std::runtime_error("nobody reads the gamepad");
	}
}

bool KernelGamepad::Has(int inFile) const
{
	struct stat file
	{
	};
	struct stat own
	{
	};
	return fstat(inFile, &file) == 0 && fstat(m_Pipe[0], &own) == 0 && file.st_dev == own.st_dev &&
	       file.st_ino == own.st_ino;
}

int KernelGamepad::Answer(unsigned long inQuestion, void* outAnswer) const
{
	if (_IOC_TYPE(inQuestion) != 'E' || _IOC_DIR(inQuestion) != _IOC_READ)
	{
		errno = ENOTTY;
		return -1;
	}
	std::memset(outAnswer, 0, _IOC_SIZE(inQuestion));
	const auto found = m_Answers.find(_IOC_NR(inQuestion));
	if (found == m_Answers.end())
	{
		return 0;
	}
	const std::size_t size = std::min<std::size_t>(found->second.size(), _IOC_SIZE(inQuestion));
	std::memcpy(outAnswer, found->second.data(), size);
	return static_cast<int>(size);
}

void KernelGamepad::AddButton(int inButton)
{
	AddBit(EVIOCGBIT(0, 0), EV_KEY);
	AddBit(EVIOCGBIT(EV_KEY, 0), inButton);
}

void KernelGamepad::AddAxis(int inAxis, int inFrom, int inTo, int inRest)
{
	AddBit(EVIOCGBIT(0, 0), EV_ABS);
	AddBit(EVIOCGBIT(EV_ABS, 0), inAxis);
	const input_absinfo axis{
	    .value = inRest, .minimum = inFrom, .maximum = inTo, .fuzz = 0, .flat = 0, .resolution = 0};
	m_Answers[_IOC_NR(EVIOCGABS(static_cast<unsigned>(inAxis)))] = Bytes(&axis, sizeof axis);
}

void KernelGamepad::AddBit(unsigned long inQuestion, int inBit)
{
	std::vector<std::uint8_t>& bits = m_Answers[_IOC_NR(inQuestion)];
	const auto bit = static_cast<std::size_t>(inBit);
	bits.resize(std::max(bits.size(), bit / 8 + 1));
	bits[bit / 8] |= static_cast<std::uint8_t>(1U << (bit % 8));
}
