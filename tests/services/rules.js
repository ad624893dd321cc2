// Asks an independent evaluator what a hosted database would let players do by our rules, and tells where our own server
// has decided otherwise:  node rules.js EVALUATOR RULES CASES
const [evaluator, rules, cases] = process.argv.slice(2);
const fs = require("fs");
const { database } = require(evaluator);
const read = (file) => JSON.parse(fs.readFileSync(file, "utf8"));

for (const { state, now, uid, path, value, isAllowed } of read(cases)) {
  const player = database(read(rules), state, now).as(uid ? { uid, provenAt: now / 1000 } : null);
  const result = value === undefined ? player.read(path) : player.write(path, value);
  if (result.allowed !== isAllowed) {
    console.log(`${uid || "a stranger"} ${value === undefined ? "reads" : "writes"} ${path} ${JSON.stringify(value)}: ${result.allowed}`);
  }
}
