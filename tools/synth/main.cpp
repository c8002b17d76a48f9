/*
 * The command line of the synthesizer. It reads a description, renders it as music or as sounds
 * depending on the file's extension, writes the encoded files and gathers a text of levels, which
 * is printed or saved at the end. Errors travel as exceptions to main, which prints them and
 * returns 1.
 */
#include <fmt/format.h>

#include <filesystem>
#include <fstream>

#include "tools/synth/Encoding.h"
#include "tools/synth/Inspection.h"
#include "tools/synth/Music.h"
#include "tools/synth/Sound.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* kUsage =
    "synth FILE.sounds FOLDER | FILE.music PATH  [--levels FILE] [--pictures FOLDER]\n"
    "Makes FOLDER/<name>.wav for each sound, or PATH.ogg. See docs/sounds.md.\n";

struct Job {
    fs::path description;
    fs::path output;
    fs::path levels;  // empty: they are printed
    fs::path pictures;
};

void WriteFile(const fs::path& path, const std::string& bytes) {
    // Made absolute first because a bare file name has no parent path to create.
    fs::create_directories(fs::absolute(path).parent_path());
    // The flush brings out a failed write while the stream can still be asked about it.
    if (!(std::ofstream(path, std::ios::binary) << bytes << std::flush))
        throw std::runtime_error(path.string() + ": cannot be written");
}

std::string Inspect(const Job& job, const std::string& name, const synth::Wave& wave) {
    if (!job.pictures.empty()) {
        fs::create_directories(job.pictures);
        synth::WritePicture(wave, job.pictures / (name + ".png"));
    }
    return fmt::format("{:24}{}\n", name, synth::Levels(wave));
}

std::string MakeSounds(const Job& job, const synth::Description& description) {
    // All sounds are rendered before the first is written, so an error in the description leaves
    // no files half replaced.
    const std::vector<synth::FinishedSound> sounds = synth::RenderSounds(description);
    std::string levels;
    for (const synth::FinishedSound& sound : sounds) {
        const auto encode = sound.streamed ? &synth::EncodeOgg : &synth::EncodeWav;
        WriteFile(job.output / (sound.name + (sound.streamed ? ".ogg" : ".wav")),
                  encode(sound.wave, sound.stereo ? 2 : 1));
        levels += Inspect(job, sound.name, sound.wave);
    }
    return levels;
}

std::string MakeMusic(const Job& job, const synth::Description& description) {
    const synth::FinishedMusic piece = synth::RenderMusic(description);
    // Appended to the text, so a dot in the name survives: "theme.v2" becomes "theme.v2.ogg".
    WriteFile(job.output.string() + ".ogg", synth::EncodeOgg(piece.wave, 2));
    std::string levels = Inspect(job, job.output.filename(), piece.wave);
    for (const auto& [name, loudness] : piece.trackLoudness)
        levels += fmt::format("  {:22}loudness {:5.1f} dB\n", name, synth::ToDecibels(loudness));
    return levels;
}

}  // namespace

int main(int argc, char** argv) try {
    // Options come in pairs after the program and its two paths, so a complete call has an odd
    // count.
    if (argc < 3 || argc % 2 == 0) throw std::runtime_error(kUsage);
    Job job{argv[1], argv[2]};
    for (int i = 3; i < argc; i += 2) {
        const std::string_view option = argv[i];
        if (option != "--levels" && option != "--pictures") throw std::runtime_error(kUsage);
        (option == "--levels" ? job.levels : job.pictures) = argv[i + 1];
    }

    // Any extension but ".music" is taken for sounds.
    const auto make = job.description.extension() == ".music" ? &MakeMusic : &MakeSounds;
    const std::string levels = make(job, synth::Description::Read(job.description));
    if (job.levels.empty()) {
        fmt::print("{}", levels);
    } else {
        WriteFile(job.levels, levels);
    }
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
