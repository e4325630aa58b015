#pragma once

#include "tests/support/Programs.h"

#include <cstdio>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The log lines of the program's processes: "[  71.47] Henry    Kill: ...".
class ProgramLog
{
public:
	using Lines = std::vector<std::string>;

	explicit ProgramLog(std::FILE* inOutput)
	{
		char text[4096];
		while (std::fgets(text, sizeof(text), inOutput) != nullptr)
		{
			Note(text);
		}
	}

	// Runs the program for developers until it exits.
	static ProgramLog Run(const std::string& inOptions, int& outStatus)
	{
		const std::string program = Quoted(ProgramFolder() / "heist-dev");
		std::FILE* output = popen(EndingWithTest(program + " " + inOptions + " 2>&1").c_str(), "r");
		ProgramLog log(output);
		outStatus = pclose(output);
		return log;
	}

	// Returns the lines of a process that begin with this text.
	Lines Of(const std::string& inProcess, const std::string& inBeginning) const
	{
		Lines found;
		const auto process = m_Lines.find(inProcess);
		for (const std::string& line : process != m_Lines.end() ? process->second : Lines())
		{
			if (line.starts_with(inBeginning))
			{
				found.push_back(line);
			}
		}
		return found;
	}

	Lines Errors;
	Lines Nameless; // lines without a process name or a time

private:
	void Note(std::string_view inLine)
	{
		const std::string_view line = inLine.substr(0, inLine.find('\n'));
		const std::size_t name = line.find("] ") + 2;
		const std::size_t gap = line.find(' ', name);
		const std::size_t text = line.find_first_not_of(' ', gap);
		if (!line.starts_with('[') || text == std::string_view::npos)
		{
			Nameless.emplace_back(line);
			return;
		}
		m_Lines[std::string(line.substr(name, gap - name))].emplace_back(line.substr(text));
		if (line.substr(text).starts_with("error: "))
		{
			Errors.emplace_back(line);
		}
	}

	std::map<std::string, Lines> m_Lines;
};
