import { defineStore } from 'pinia'
import type { UserPatient } from '@/features/persons/records'

/** The visiting person who was chosen for the consultation under way. */
export const usePatientIMPatient = defineStore('patientIMPatient', {
  state: () => ({ info: undefined as UserPatient | undefined }),
  actions: {
    /** Chooses a person that the server knows; nobody without one. */
    setIMPatientVal(person?: UserPatient) {
      this.info = person?.id ? person : undefined
    },
  },
})
