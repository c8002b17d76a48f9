#pragma once

// A value from 0 to 1 that its owner advances each frame: how far a tooltip or a marker has been shown.
class ZRValueTweener {
public:
    // `rate` per second. At an end it stops; with `loop` it wraps; with both flags it turns round; with `bounce` alone
    // it rests at 1, still active, until it is sent Backward.
    ZRValueTweener(float rate, bool loop, bool bounce) : m_rate(rate), m_loop(loop), m_bounce(bounce) {}

    void Start() {
        m_value = 0;
        m_change = m_rate;
    }
    void Forward() { m_change = m_change > 0 ? m_change : m_rate; }
    void Backward() { m_change = m_change < 0 ? m_change : -m_rate; }
    void Reverse() { m_change = -m_change; }
    void Stop() { m_value = m_change = 0; }
    void Reset() { Stop(); }
    void Update(bool realTime);
    void BounceLoopStop();

    bool IsActive() const { return m_change != 0; }
    float GetValue() const { return m_value; }
    float GetChange() const { return m_change; }

private:
    float m_value = 0;
    float m_change = 0;
    float m_rate;
    bool m_loop;
    bool m_bounce;
};
