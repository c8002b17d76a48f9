/*
 * Renders a piece of music into one wave. Tracks name phrases, whose notes are struck on the
 * track's instrument through RenderBlock; the track's wave is then split between a dry mix and a
 * shared hall, which alone gets the effects of the music block. Positions are kept in beats until
 * a note is placed in frames. One Chance serves the whole score, so the order of tracks, notes and
 * pitches decides which numbers each of them gets.
 */
#include "tools/synth/Music.h"

#include <stdexcept>
#include <tuple>

#include "tools/synth/Effects.h"
#include "tools/synth/Sound.h"

namespace synth {
namespace {

constexpr float kMusicCeiling = -2;  // decibels; leaves room for what compression adds
constexpr uint32_t kTakes = 3;       // of each note, so that a repeated one does not sound stamped out

struct Note {
    float start;  // beats, here and below
    float length;
    std::vector<float> pitches;
    float gain;
};

struct Phrase {
    std::vector<Note> notes;
    float length = 0;
};

// "D2", "D3+F3+A3:4", "x!", ".:2", "-"
void AddWord(const Line& line, const std::string& word, float step, Phrase& phrase) {
    if (word == "|") return;
    const std::vector<std::string> halves = Split(word, ':');
    const float length = step * (halves.size() > 1 ? line.ToNumber(halves[1]) : 1);
    if (length <= 0) line.Fail("a note needs a length: " + word);

    std::string name = halves[0];
    if (name == "-" && !phrase.notes.empty()) {
        phrase.notes.back().length += length;
    } else if (name != ".") {
        // The gain comes from the name's last character, which has to go before the pitches are
        // read. With a step of 0.5, "D3+F3+A3:4" is one note of three pitches, 2 beats long.
        Note note{phrase.length, length, {}, name.ends_with('!') ? 1.4f : name.ends_with('?') ? 0.5f : 1};
        if (note.gain != 1) name.pop_back();
        for (const std::string& pitch : Split(name, '+'))
            note.pitches.push_back(pitch == "x" ? 1 : line.ToNumber(pitch));
        phrase.notes.push_back(std::move(note));
    }
    phrase.length += length;
}

Phrase ReadPhrase(const Block& block, const Line& user) {
    if (block.head.Keyword() != "phrase") user.Fail(block.head.Name() + " is no phrase");
    const float step = block.head.Number("step", 1, 0.01f, 64);
    Phrase phrase;
    for (size_t i = 1; i < block.head.Words().size(); ++i) AddWord(block.head, block.head.Words()[i], step, phrase);
    block.head.FailOnUnreadSettings();
    for (const Line& line : block.body) {
        // The first word of a body line is a note too, although it is read as the keyword.
        AddWord(line, line.Keyword(), step, phrase);
        for (const std::string& word : line.Words()) AddWord(line, word, step, phrase);
        line.FailOnUnreadSettings();
    }
    return phrase;
}

class Score {
public:
    Score(const Description& description, const Block& music)
        : m_description(description),
          m_beat(60 / music.head.Number("tempo", 100, 20, 400)),
          m_beatsInBar(music.head.Number("beats", 4, 1, 32)),
          m_bars(music.head.Number("bars", 8, 1, 400)),
          m_loops(music.head.Number("loop", 1, 0, 1) == 1) {}

    float Beat() const { return m_beat; }
    // By default a loop is 8 * 4 beats of 0.6 seconds, or 921600 frames, and keeps that length.
    // Without the loop the wave starts empty and grows.
    Wave Silence() const { return m_loops ? Wave::Loop(FrameAt(m_bars * m_beatsInBar)) : Wave(); }

    Wave RenderTrack(const Block& track) {
        Wave wave = Silence();
        // The key of a take does not name the instrument, so this track must not find those of the
        // one before.
        m_takes.clear();
        // An effect changes only what the lines above it have added.
        for (const Line& line : track.body) {
            if (line.Keyword() == "bar") {
                PlayBars(track.head, line, wave);
            } else if (!ApplyEffect(line, wave, m_beat)) {
                line.Fail("neither a bar nor an effect: " + line.Keyword());
            }
        }
        track.head.FailOnUnreadSettings();
        return wave;
    }

private:
    size_t FrameAt(float beats) const { return FramesIn(static_cast<double>(beats) * m_beat); }

    // "bar 9 Riff*2 Riff+5 Riff-2*4"
    void PlayBars(const Line& track, const Line& line, Wave& wave) {
        // Bars count from 1: with 4 beats in each, bar 9 starts at beat 32.
        float at = (line.ToNumber(line.Name()) - 1) * m_beatsInBar;
        const float gain = line.Number("gain", 1, 0);
        for (size_t i = 1; i < line.Words().size(); ++i) {
            const std::vector<std::string> halves = Split(line.Words()[i], '*');
            // "Riff-2*4" splits at the sign into "Riff" and -2 semitones, which is 0.89 of the
            // pitch.
            const size_t sign = halves[0].find_first_of("+-");
            const float semitones = sign == std::string::npos ? 0 : line.ToNumber(halves[0].substr(sign));
            const Phrase phrase = ReadPhrase(m_description.Named(halves[0].substr(0, sign), line), line);
            for (float left = halves.size() > 1 ? line.ToNumber(halves[1]) : 1; left >= 1; --left) {
                // The 0.01 beats absorb the rounding in summed note lengths. Only the phrase has
                // to end in time; its last notes may ring on.
                if (at + phrase.length > m_bars * m_beatsInBar + 0.01f)
                    line.Fail(halves[0] + " runs past the last bar");
                for (const Note& note : phrase.notes) PlayNote(track, note, at, std::exp2(semitones / 12), gain, wave);
                at += phrase.length;
            }
        }
        line.FailOnUnreadSettings();
    }

    void PlayNote(const Line& track, const Note& note, float at, float transposition, float gain, Wave& wave) {
        const float held = note.length * m_beat * track.Number("gate", 0.95f, 0.01f, 8);
        // Drawn once for all pitches of a note, so a chord is loud or soft as a whole. The default
        // vary gives 0.92 to 1.08 of the written gain.
        gain *= note.gain * track.Number("gain", 1, 0) * (1 + track.Number("vary", 0.08f, 0, 0.9f) * m_chance.Signed());
        for (float pitch : note.pitches) {
            const Strike strike{pitch * transposition, held, m_chance.Bits() % kTakes};
            // An empty wave means that this take is still to be rendered. Gain and pan are not in
            // the key because Add applies them, so loud and soft strikes share takes.
            Wave& take = m_takes[{strike.pitch, strike.held, strike.seed}];
            if (take.Frames() == 0) take = RenderBlock(m_description, m_description.Named(track.Name(), track), strike);
            wave.Add(take, FrameAt(at + note.start), gain, track.Number("pan", 0, -1, 1));
        }
    }

    const Description& m_description;
    float m_beat;  // seconds
    float m_beatsInBar;
    float m_bars;
    bool m_loops;
    Chance m_chance{1};
    std::map<std::tuple<float, float, uint32_t>, Wave> m_takes;
};

}  // namespace

FinishedMusic RenderMusic(const Description& description) {
    const std::vector<const Block*> heads = description.All("music");
    if (heads.size() != 1) throw std::runtime_error("error: a piece has exactly one line that begins with \"music\"");
    const Block& music = *heads.front();

    Score score(description, music);
    FinishedMusic piece{score.Silence()};
    Wave hall = score.Silence();
    for (const Block* track : description.All("track")) {
        // Read before RenderTrack, which ends by failing on the track's unread settings.
        const float send = track->head.Number("send", 0.5f, 0, 1);
        const Wave wave = score.RenderTrack(*track);
        hall.Add(wave, 0, send);
        piece.wave.Add(wave, 0, 1 - send);
        piece.trackLoudness.emplace_back(track->head.Name(), wave.Loudness());
    }
    for (const Line& line : music.body)
        if (!ApplyEffect(line, hall, score.Beat())) line.Fail("no such effect: " + line.Keyword());
    piece.wave.Add(hall, 0, 1);
    Tidy(piece.wave);

    // Silence has a loudness of 0 and so gives no finite gain. For -20 dB the aim is 0.1, and a
    // piece measured at 0.05 is doubled.
    const float gain = FromDecibels(music.head.Number("loudness", -20, -60, -6)) / piece.wave.Loudness();
    if (!std::isfinite(gain)) music.head.Fail("the piece is silent");
    piece.wave.Scale(gain);
    for (auto& [name, loudness] : piece.trackLoudness) loudness *= gain;
    // Comes after the scaling because the ceiling is an absolute level, about 0.79.
    Limit(piece.wave, FromDecibels(kMusicCeiling));
    music.head.FailOnUnreadSettings();
    return piece;
}

}  // namespace synth
