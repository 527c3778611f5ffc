// expo-task-manager and expo-background-task. A test plays the system, and runs what is in `registered`.
const defined = new Map();
const registered = new Map();

module.exports = {
  registered,
  taskManager: { defineTask: (name, work) => defined.set(name, work) },
  backgroundTask: {
    BackgroundTaskResult: { Success: 1, Failed: 2 },
    async registerTaskAsync(name) {
      if (!defined.has(name)) throw new Error(`Task '${name}' is not defined`);
      registered.set(name, defined.get(name));
    },
  },
};
