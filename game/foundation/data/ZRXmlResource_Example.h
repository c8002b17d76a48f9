#pragma once

#include "game/foundation/data/ZRXmlResource.h"

// A pattern for new resource classes: single values, a nested record, and lists of both. The game loads none.
class ZRXmlResource_Example final : public ZRXmlResource {
public:
    struct ExampleClass {
        static void Describe(Fields<ExampleClass>& f);

        int ExampleClassInteger = 0;
        std::string ExampleClassString;
        float ExampleClassFloat = 0;
        bool ExampleClassBool = false;
    };

    static void Describe(Fields<ZRXmlResource_Example>& f);

    int TestInteger = 0;
    std::string TestString;
    float TestFloat = 0;
    bool TestBool = false;
    ExampleClass TestExampleClass;
    std::vector<float> TestListOfFloats;
    std::vector<ExampleClass> TestListOfExampleClasses;
};
